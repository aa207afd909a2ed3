import type { RankPageParams } from '../ranking/rankPageParams'
import { cockpitParams } from '../searchItem'

/** The query for the words. Its dimension is the one chosen on the card, or else the one that the card is bound to. */
export function wordQuery(params: RankPageParams) {
  const { cusStatus, modelId } = params
  const dimensionId = params.dimensionId || modelId
  return { ...cockpitParams(params), ...dimensionId && { dimensionId }, ...cusStatus && { cusStatus } }
}
