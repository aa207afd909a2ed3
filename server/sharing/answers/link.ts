import { customerAudios, fetchBIdToTavoIdApi } from '@/api/link'
import { answer, refuse } from '../../core/http'
import { customerFor, maySeeCustomer } from '../../customers/customerAccess'
import { customerOf } from '../../customers/customers'
import { recordingIdsBy } from '../../customers/customerVisits'

/** The link may lead to a customer of another company in which the user works. */
answer(fetchBIdToTavoIdApi, ({ bId }, me) => {
  const customer = customerOf(bId)
  return customer && me.person.posts.some(post => maySeeCustomer({ ...me, post }, customer)) ? customer.id : refuse('暂无权限')
})

answer(customerAudios, ({ thirdCustomerId }, me) => {
  const audioIds = recordingIdsBy(customerFor(me, thirdCustomerId))
  return audioIds.length ? { audioIds } : refuse('该客户暂无录音')
})
