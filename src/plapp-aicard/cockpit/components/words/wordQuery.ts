import type { RankRecord } from '../ranking/record'
import { cockpitParams } from '../searchItem'

/** The dimension that was chosen on the card, else the one that the card is bound to. */
export function wordQuery(record: RankRecord) {
  const { cusStatus, modelId } = record
  const dimensionId = record.dimensionId || modelId
  return { ...cockpitParams(record), ...dimensionId && { dimensionId }, ...cusStatus && { cusStatus } }
}
