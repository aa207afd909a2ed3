import type { TalkPoint } from './modelOutline'

/** Chooses talk points by their model, by one of its dimensions, or a single one. What is left out doesn't narrow the choice. */
export interface PointChoice { modelId?: string | null, dimensionId?: string | null, speechId?: string | null }

export function isChosen(point: TalkPoint, { modelId, dimensionId, speechId }: PointChoice): boolean {
  return (!modelId || point.modelId === modelId)
    && (!dimensionId || point.dimensionId === dimensionId)
    && (!speechId || point.id === speechId)
}
