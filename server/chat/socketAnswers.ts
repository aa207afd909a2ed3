import type { ChatAnswers } from './groupAnswers'
import type { CallName, Content, ElementType, Payloads } from '@/api/chat'
import { refuse } from '../core/http'
import { areColleagues, profileOf } from './accounts'
import { conversationIDOf, conversationOf, historyOf, isKnownTo, lastSequence, roomOf, roomsOf, seenBy } from './chat'
import { answerSoon } from './colleague'
import { groupAnswers } from './groupAnswers'
import { post, tell } from './lines'

const PAGE = 20

/** What users may send, and whether it is whole: half a message would spoil the lists of all who receive it. */
const fromUsers: { [Type in ElementType]?: (payload: Partial<Payloads[Type]>) => boolean | undefined } = {
  TextElem: ({ text }) => typeof text === 'string',
  ImageElem: ({ imageInfoArray }) => imageInfoArray?.every(image => typeof image?.url === 'string') && imageInfoArray.length > 0,
  SoundElem: ({ url, second }) => typeof url === 'string' && typeof second === 'number',
}
const isWhole = ({ type, payload }: Content) => Object.hasOwn(fromUsers, type) && Boolean(fromUsers[type]!(payload ?? {}))

export const answers: ChatAnswers<Exclude<CallName, 'login'>> = {
  ...groupAnswers,

  heartbeat: () => null,
  /** Notices for phones need the makers' push services, which this back end does not reach. */
  registerPush: () => null,

  sendMessage({ ID, conversationID, cloudCustomData, type, payload }, me) {
    const room = roomOf(me, conversationID)
    const content = { type, payload } as Content
    if (!isWhole(content) || ![...room.members.keys()].every(member => room.group || member === me || areColleagues(me, member)))
      refuse('消息发送失败')
    const message = post(room, me, content, { ID: String(ID), cloudCustomData: String(cloudCustomData) })
    answerSoon(room, me)
    return seenBy(me, room, message)
  },

  getMessageList({ conversationID, nextReqMessageID }, me) {
    const room = roomOf(me, conversationID)
    const history = historyOf(me, room)
    const end = nextReqMessageID ? history.findIndex(({ ID }) => ID === nextReqMessageID) : history.length
    const page = history.slice(Math.max(0, end - PAGE), Math.max(0, end))
    return { messageList: page.map(message => seenBy(me, room, message)), nextReqMessageID: end > PAGE ? page[0]!.ID : '' }
  },

  setMessageRead({ conversationID }, me) {
    const room = roomOf(me, conversationID)
    const mark = room.members.get(me)!
    const { sequence = 0 } = room.messages.at(-1) ?? {}
    if (mark.read >= sequence)
      return null
    mark.read = sequence
    tell(me, 'CONVERSATION_LIST_UPDATED', [conversationOf(me, room)])
    if (!room.group)
      tell(conversationID.replace('C2C', ''), 'MESSAGE_READ_BY_PEER', { conversationID: `C2C${me}` })
    return null
  },

  sendMessageReadReceipt(read, me) {
    for (const { ID, conversationID } of read) {
      const message = roomOf(me, conversationID).messages.find(message => message.ID === ID)
      if (message)
        tell(message.from, 'MESSAGE_READ_RECEIPT_RECEIVED', [{ ID, userID: me }])
    }
    return null
  },

  clearHistoryMessage({ conversationID }, me) {
    const room = roomOf(me, conversationID)
    room.members.get(me)!.cleared = lastSequence()
    tell(me, 'CONVERSATION_LIST_UPDATED', [conversationOf(me, room)])
    return null
  },

  deleteConversation({ conversationIDList, clearHistoryMessage = true }, me) {
    for (const room of roomsOf(me).filter(room => conversationIDList.includes(conversationIDOf(room, me)))) {
      const mark = room.members.get(me)!
      mark.removed = true
      if (clearHistoryMessage)
        mark.cleared = lastSequence()
    }
    return null
  },

  getUserProfile: ({ userIDList }, me) => userIDList.flatMap(userID => isKnownTo(me, userID) ? profileOf(userID) ?? [] : []),
}
