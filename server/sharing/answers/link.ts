import { customerAudios, fetchBIdToTavoIdApi } from '@/api/link'
import { answer, refuse } from '../../core/http'
import { customerFor } from '../../customers/customerAccess'
import { recordingIdsBy } from '../../customers/customerVisits'

answer(fetchBIdToTavoIdApi, ({ bId }, me) => customerFor(me, bId).id)

answer(customerAudios, ({ thirdCustomerId }, me) => {
  const audioIds = recordingIdsBy(customerFor(me, thirdCustomerId))
  return audioIds.length ? { audioIds } : refuse('该客户暂无录音')
})
