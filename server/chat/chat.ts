import type { Content, Conversation, GroupProfile, GroupSettings, Message } from '@/api/chat'
import { newId, refuse } from '../core/http'
import { areColleagues, profileOf } from './accounts'

type StoredMessage = Content & Pick<Message, 'ID' | 'from' | 'time' | 'cloudCustomData' | 'messageForShow'> & { sequence: number }

/** What a message can have besides its content. `time` is in milliseconds. */
export type MessageOptions = Partial<Pick<Message, 'ID' | 'time' | 'cloudCustomData' | 'messageForShow'>>

/** How far a member has read and cleared a conversation, and whether their list hides it. */
interface MemberState { read: number, cleared: number, removed: boolean }

export interface Room {
  group?: GroupSettings & { groupID: string, owner: string }
  members: Map<string, MemberState>
  messages: StoredMessage[]
}

export const rooms = new Map<string, Room>()
const pairKey = (...pair: string[]) => pair.sort().join('|')

let sequence = 0
/** The number of the newest message. Messages are numbered across all rooms. */
export const lastSequence = () => sequence

/** For a new member, all earlier messages count as read. The conversation appears in the member's list with the next message. */
export const newMemberState = (): MemberState => ({ read: sequence, cleared: 0, removed: true })

export function createRoom(members: string[], group?: Room['group']): Room {
  const room: Room = { group, members: new Map(members.map(member => [member, newMemberState()])), messages: [] }
  rooms.set(group?.groupID ?? pairKey(...members), room)
  return room
}

/** The room that a conversation id means for this account. If it is the first chat with a colleague, the room is created. */
export function roomOf(me: string, conversationID: string): Room {
  const groupRoom = conversationID.startsWith('GROUP') && rooms.get(conversationID.slice('GROUP'.length))
  if (groupRoom && groupRoom.group)
    return groupRoom.members.has(me) ? groupRoom : refuse('您不在该群聊中')
  const peer = conversationID.replace(/^C2C/, '')
  return rooms.get(pairKey(me, peer)) ?? (areColleagues(me, peer) ? createRoom([me, peer]) : refuse('聊天对象不存在'))
}

/** The room in which an assistant writes to a user. It is created when it is first needed. */
export const assistantRoom = (me: string, assistant: string) => rooms.get(pairKey(me, assistant)) ?? createRoom([assistant, me])

const peerOf = ({ members }: Room, me: string) => [...members.keys()].find(member => member !== me)!
export const conversationIDOf = (room: Room, me: string) => room.group ? `GROUP${room.group.groupID}` : `C2C${peerOf(room, me)}`

interface AddedMessage { message: StoredMessage, isNew: boolean }

/** If the sender has used the message's id before, the message was sent again, and isn't added a second time. */
export function addMessage(
  room: Room,
  from: string,
  content: Content,
  { ID = newId(), time = Date.now(), ...extra }: MessageOptions = {},
): AddedMessage {
  const earlier = room.messages.findLast(message => message.ID === ID && message.from === from)
  if (earlier)
    return { message: earlier, isNew: false }
  const message = { cloudCustomData: '', ...extra, ...content, ID, from, time: Math.floor(time / 1000), sequence: ++sequence }
  room.messages.push(message)
  room.members.forEach(memberState => memberState.removed = false)
  return { message, isNew: true }
}

/** The message as this member of the room receives it. */
export function toClientMessage(me: string, room: Room, message: StoredMessage): Message {
  const { nick = '', avatar = '' } = profileOf(message.from) ?? {}
  return {
    ...message,
    nick,
    avatar,
    conversationID: conversationIDOf(room, me),
    conversationType: room.group ? 'GROUP' : 'C2C',
    to: room.group?.groupID ?? (message.from === me ? peerOf(room, me) : me),
    flow: message.from === me ? 'out' : 'in',
    status: 'success',
  }
}

export function historyOf(me: string, room: Room): StoredMessage[] {
  const { cleared } = room.members.get(me)!
  return cleared ? room.messages.filter(message => message.sequence > cleared) : room.messages
}

export function groupProfile(me: string, { group, members }: Room): GroupProfile {
  const { owner, ...profile } = group ?? refuse('群聊不存在')
  return { ...profile, memberCount: members.size, selfInfo: { role: owner === me ? 'Owner' : 'Member' } }
}

export function conversationOf(me: string, room: Room): Conversation {
  const { read } = room.members.get(me)!
  const history = historyOf(me, room)
  const last = history.at(-1)
  return {
    conversationID: conversationIDOf(room, me),
    type: room.group ? 'GROUP' : 'C2C',
    unreadCount: history.filter(({ sequence, from, type }) => sequence > read && from !== me && type !== 'GroupTipElem').length,
    lastMessage: last && { ...toClientMessage(me, room, last), lastTime: last.time },
    ...room.group ? { groupProfile: groupProfile(me, room) } : { userProfile: profileOf(peerOf(room, me)) },
  }
}

export const roomsOf = (me: string) => [...rooms.values()].filter(({ members }) => members.get(me)?.removed === false)

/** Whose name and face an account may see: its own, its colleagues', and those in its conversations. */
export function maySeeProfile(me: string, userID: string): boolean {
  const isInRoom = ({ members }: Room) => members.has(userID)
  return userID === me || areColleagues(me, userID) || roomsOf(me).some(isInRoom)
}

export function dissolve({ group }: Room): void {
  rooms.delete(group!.groupID)
}
