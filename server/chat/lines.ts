import type { WebSocket } from 'ws'
import type { Extra, Room } from './chat'
import type { Content, ServerEvents, ServerFrame } from '@/api/chat'
import { conversationOf, lastSequence, seenBy, write } from './chat'

/** The users who are connected to the chat: by which login, and with one connection ("line") for each open window. */
const lines = new Map<string, { token: string, windows: Set<WebSocket> }>()

export const isOnline = (userID: string) => lines.has(userID)

const UNREAD_MOST = 2 ** 23

/** Sends a frame. If a phone no longer reads, its waiting messages would fill the memory, so its connection is closed. It gets them when it connects again. */
export function send(line: WebSocket, frame: ServerFrame): void {
  if (line.bufferedAmount > UNREAD_MOST)
    line.terminate()
  else
    line.send(JSON.stringify(frame))
}

export function tell<Name extends keyof ServerEvents>(userID: string, name: Name, data: ServerEvents[Name]): void {
  const frame = { at: lastSequence(), name, data } as ServerFrame
  lines.get(userID)?.windows.forEach(line => send(line, frame))
}

/** The newest login counts; an earlier one elsewhere ends. */
export function takeLine(userID: string, token: string, line: WebSocket): void {
  const earlier = lines.get(userID)
  if (earlier?.token === token)
    return void earlier.windows.add(line)
  tell(userID, 'KICKED_OUT', { type: 'multipleAccount' })
  earlier?.windows.forEach(window => window.close())
  lines.set(userID, { token, windows: new Set([line]) })
}

export function leaveLine(userID: string, line: WebSocket): void {
  const login = lines.get(userID)
  if (login?.windows.delete(line) && !login.windows.size)
    lines.delete(userID)
}

/** Writes into a room and tells its members at once, the writer's other windows, too. */
export function post(room: Room, from: string, content: Content, extra?: Extra) {
  const { message, isNew } = write(room, from, content, extra)
  if (isNew) {
    for (const member of room.members.keys()) {
      tell(member, 'MESSAGE_RECEIVED', [seenBy(member, room, message)])
      tell(member, 'CONVERSATION_LIST_UPDATED', [conversationOf(member, room)])
    }
  }
  return message
}
