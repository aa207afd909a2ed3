import type { Model } from '@/api/analytics'

/** The chosen model, or the first one if the chosen one is no longer offered. An id can be a number or a text. */
export function modelOf(models: Model[], modelId?: string | number): Model | undefined {
  return models.find(model => String(model.modelId) === String(modelId)) ?? models[0]
}
