import type { TalkPoint } from './modelOutline'

/** Chooses talk points by their model, by one of its dimensions, or a single one. Fields that are left out don't narrow the choice. */
export interface PointChoice { modelId?: string | null, dimensionId?: string | null, speechId?: string | null }

export function isChosen(point: TalkPoint, { modelId, dimensionId, speechId }: PointChoice): boolean {
  return (!modelId || point.modelId === modelId)
    && (!dimensionId || point.dimensionId === dimensionId)
    && (!speechId || point.id === speechId)
}
