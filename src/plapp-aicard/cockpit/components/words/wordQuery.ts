import type { RankPageParams } from '../ranking/rankPageParams'
import { cockpitParams } from '../searchItem'

/** The dimension that was chosen on the card, else the one that the card is bound to. */
export function wordQuery(params: RankPageParams) {
  const { cusStatus, modelId } = params
  const dimensionId = params.dimensionId || modelId
  return { ...cockpitParams(params), ...dimensionId && { dimensionId }, ...cusStatus && { cusStatus } }
}
