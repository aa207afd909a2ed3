import type { ChatAnswers } from './groupAnswers'
import type { CallName, Content, ElementType, Payloads } from '@/api/chat'
import { refuse } from '../core/http'
import { areColleagues, profileOf } from './accounts'
import { conversationIDOf, conversationOf, historyOf, lastSequence, maySeeProfile, roomOf, roomsOf, toClientMessage } from './chat'
import { replyAsColleague } from './colleague'
import { deliverMessage, sendEvent } from './connections'
import { groupAnswers } from './groupAnswers'

const PAGE_SIZE = 20

/** The kinds of messages that users may send, each with a check. An incomplete message would break the lists of everybody who receives it. */
const payloadChecks: { [Type in ElementType]?: (payload: Partial<Payloads[Type]>) => boolean | undefined } = {
  TextElem: ({ text }) => typeof text === 'string',
  ImageElem: ({ imageInfoArray }) => imageInfoArray?.every(image => typeof image?.url === 'string') && imageInfoArray.length > 0,
  SoundElem: ({ url, second }) => typeof url === 'string' && typeof second === 'number',
}
const isValidContent = ({ type, payload }: Content) => Object.hasOwn(payloadChecks, type) && Boolean(payloadChecks[type]!(payload ?? {}))

export const answers: ChatAnswers<Exclude<CallName, 'login'>> = {
  ...groupAnswers,

  heartbeat: () => null,
  /** Notices on phones need the push services of the phone makers, which this back end doesn't use. */
  registerPush: () => null,

  sendMessage({ ID, conversationID, cloudCustomData, type, payload }, me) {
    const room = roomOf(me, conversationID)
    const content = { type, payload } as Content
    if (!isValidContent(content) || ![...room.members.keys()].every(member => room.group || member === me || areColleagues(me, member)))
      refuse('消息发送失败')
    const message = deliverMessage(room, me, content, { ID: String(ID), cloudCustomData: String(cloudCustomData) })
    replyAsColleague(room, me)
    return toClientMessage(me, room, message)
  },

  getMessageList({ conversationID, nextReqMessageID }, me) {
    const room = roomOf(me, conversationID)
    const history = historyOf(me, room)
    const end = nextReqMessageID ? history.findIndex(({ ID }) => ID === nextReqMessageID) : history.length
    const page = history.slice(Math.max(0, end - PAGE_SIZE), Math.max(0, end))
    return { messageList: page.map(message => toClientMessage(me, room, message)), nextReqMessageID: end > PAGE_SIZE ? page[0]!.ID : '' }
  },

  setMessageRead({ conversationID }, me) {
    const room = roomOf(me, conversationID)
    const memberState = room.members.get(me)!
    const { sequence = 0 } = room.messages.at(-1) ?? {}
    if (memberState.read >= sequence)
      return null
    memberState.read = sequence
    sendEvent(me, 'CONVERSATION_LIST_UPDATED', [conversationOf(me, room)])
    if (!room.group)
      sendEvent(conversationID.replace('C2C', ''), 'MESSAGE_READ_BY_PEER', { conversationID: `C2C${me}` })
    return null
  },

  sendMessageReadReceipt(read, me) {
    for (const { ID, conversationID } of read) {
      const message = roomOf(me, conversationID).messages.find(message => message.ID === ID)
      if (message)
        sendEvent(message.from, 'MESSAGE_READ_RECEIPT_RECEIVED', [{ ID, userID: me }])
    }
    return null
  },

  clearHistoryMessage({ conversationID }, me) {
    const room = roomOf(me, conversationID)
    room.members.get(me)!.cleared = lastSequence()
    sendEvent(me, 'CONVERSATION_LIST_UPDATED', [conversationOf(me, room)])
    return null
  },

  deleteConversation({ conversationIDList, clearHistoryMessage = true }, me) {
    for (const room of roomsOf(me).filter(room => conversationIDList.includes(conversationIDOf(room, me)))) {
      const memberState = room.members.get(me)!
      memberState.removed = true
      if (clearHistoryMessage)
        memberState.cleared = lastSequence()
    }
    return null
  },

  getUserProfile: ({ userIDList }, me) => userIDList.flatMap(userID => maySeeProfile(me, userID) ? profileOf(userID) ?? [] : []),
}
