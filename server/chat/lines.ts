import type { WebSocket } from 'ws'
import type { Extra, Room } from './chat'
import type { Content, ServerEvents, ServerFrame } from '@/api/chat'
import { conversationOf, lastSequence, seenBy, write } from './chat'

/** Who is signed in, and over which line: one for each account. */
const lines = new Map<string, WebSocket>()

export const isOnline = (userID: string) => lines.has(userID)

const UNREAD_MOST = 2 ** 23

/** A phone that no longer reads is let go, for what waits for it fills the memory; it hears what it missed when it is back. */
export function send(line: WebSocket, frame: ServerFrame): void {
  if (line.bufferedAmount > UNREAD_MOST)
    line.terminate()
  else
    line.send(JSON.stringify(frame))
}

export function tell<Name extends keyof ServerEvents>(userID: string, name: Name, data: ServerEvents[Name]): void {
  const line = lines.get(userID)
  if (line)
    send(line, { at: lastSequence(), name, data } as ServerFrame)
}

/** The newest sign-in counts; an earlier one elsewhere ends. */
export function takeLine(userID: string, line: WebSocket): void {
  const earlier = lines.get(userID)
  if (earlier && earlier !== line) {
    tell(userID, 'KICKED_OUT', { type: 'multipleAccount' })
    earlier.close()
  }
  lines.set(userID, line)
}

export function leaveLine(userID: string, line: WebSocket): void {
  if (lines.get(userID) === line)
    lines.delete(userID)
}

/** What the server writes in somebody's name: their own app has not drawn it yet. */
const byServer: Content['type'][] = ['CustomElem', 'GroupTipElem', 'GroupSystemNoticeElem']

/** Writes into a room and tells its members at once. */
export function post(room: Room, from: string, content: Content, extra?: Extra) {
  const { message, isNew } = write(room, from, content, extra)
  if (isNew) {
    for (const member of room.members.keys()) {
      if (member !== from || byServer.includes(content.type))
        tell(member, 'MESSAGE_RECEIVED', [seenBy(member, room, message)])
      tell(member, 'CONVERSATION_LIST_UPDATED', [conversationOf(member, room)])
    }
  }
  return message
}
