import type { TalkPoint } from './modelOutline'

/** Talk points by their model, one of its dimensions, or alone. What is left out leaves them all. */
export interface PointChoice { modelId?: string | null, dimensionId?: string | null, speechId?: string | null }

export function isChosen(point: TalkPoint, { modelId, dimensionId, speechId }: PointChoice): boolean {
  return (!modelId || point.modelId === modelId)
    && (!dimensionId || point.dimensionId === dimensionId)
    && (!speechId || point.id === speechId)
}
