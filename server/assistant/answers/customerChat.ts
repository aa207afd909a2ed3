import { chatAiApi, getChatListApi, getTagListApi } from '@/api/customerChat'
import { answer } from '../../core/http'
import { customerFor } from '../../customers/customerAccess'
import { recordingIdsBy } from '../../customers/customerVisits'
import { recordingOf } from '../../recordings/recordings'
import { chatAbout, promptWords } from '../robotChats'
import { replyIn } from './robot'

/** Keeps chats about customers apart from chats about recordings, which may have the same id. */
const subjectOf = (customerId: string) => `c${customerId}`

answer(getTagListApi, () => promptWords)
answer(getChatListApi, ({ tavoId }, me) => chatAbout(subjectOf(customerFor(me, tavoId).id), me.userId))
/** Answers from the customer's latest recording. */
answer(chatAiApi, ({ tavoId, ...question }, me) => {
  const customer = customerFor(me, tavoId)
  const latest = recordingIdsBy(customer).at(-1)
  return replyIn(chatAbout(subjectOf(customer.id), me.userId), latest === undefined ? undefined : recordingOf(latest), question)
})
