/*
 * Resolves an outside customer id to our own and lists the customer's recordings, refusing when
 * there are none. Both pass the check of rights first.
 */
import { customerAudios, fetchBIdToTavoIdApi } from '@/api/link'
import { answer, refuse } from '../http'
import { customerFor } from '../world/customerAccess'
import { visitsBy } from '../world/customerVisits'

answer(fetchBIdToTavoIdApi, ({ bId }, me) => customerFor(me, bId).id)

answer(customerAudios, ({ thirdCustomerId }, me) => {
  const audioIds = visitsBy(customerFor(me, thirdCustomerId)).flatMap(({ recordingIds }) => recordingIds)
  return audioIds.length ? { audioIds } : refuse('该客户暂无录音')
})
