/*
 * Keeps a chat with the robot about a customer, one for each pair of customer and user. The
 * customer is looked up with the user's rights before the chat is opened.
 */
import { chatAiApi, getChatListApi, getTagListApi } from '@/api/customerChat'
import { answer } from '../http'
import { customerFor } from '../world/customerAccess'
import { visitsBy } from '../world/customerVisits'
import { recordingOf } from '../world/recordings'
import { chatAbout, promptWords } from '../world/robotChats'
import { replyIn } from './robot'

/** Customers and recordings count apart. */
const subjectOf = (customerId: string) => `c${customerId}`

answer(getTagListApi, () => promptWords)
answer(getChatListApi, ({ tavoId }, me) => chatAbout(subjectOf(customerFor(me, tavoId).id), me.userId))
/** Answered from what they said last. */
answer(chatAiApi, ({ tavoId, ...question }, me) => {
  const customer = customerFor(me, tavoId)
  const latest = visitsBy(customer).flatMap(({ recordingIds }) => recordingIds).at(-1)
  // Without any recording the robot is given undefined, and recordingOf is not asked for an id
  // that does not exist.
  return replyIn(chatAbout(subjectOf(customer.id), me.userId), latest === undefined ? undefined : recordingOf(latest), question)
})
