import type { Model } from '@/api/analytics'

/** The chosen model, or the first one where it is no longer offered. Ids come as numbers and as texts. */
export function modelOf(models: Model[], modelId?: string | number): Model | undefined {
  return models.find(model => String(model.modelId) === String(modelId)) ?? models[0]
}
