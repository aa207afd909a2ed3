import type { RankPageParams } from '../ranking/rankPageParams'
import { cockpitParams } from '../searchItem'

/** The dimension that was chosen on the card, else the one that the card is bound to. */
export function wordQuery(record: RankPageParams) {
  const { cusStatus, modelId } = record
  const dimensionId = record.dimensionId || modelId
  return { ...cockpitParams(record), ...dimensionId && { dimensionId }, ...cusStatus && { cusStatus } }
}
