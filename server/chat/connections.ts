import type { WebSocket } from 'ws'
import type { MessageOptions, Room } from './chat'
import type { Content, ServerEvents, ServerFrame } from '@/api/chat'
import { addMessage, conversationOf, lastSequence, toClientMessage } from './chat'

/** The users who are connected to the chat, each with the login and one connection for each open window. */
const connections = new Map<string, { token: string, windows: Set<WebSocket> }>()

export const isOnline = (userID: string) => connections.has(userID)

const MAX_UNREAD_BYTES = 2 ** 23

/** Sends a frame. If a phone no longer reads, its waiting messages would fill the memory, so its connection is closed. The phone gets the messages when it connects again. */
export function sendFrame(client: WebSocket, frame: ServerFrame): void {
  if (client.bufferedAmount > MAX_UNREAD_BYTES)
    client.terminate()
  else
    client.send(JSON.stringify(frame))
}

export function sendEvent<Name extends keyof ServerEvents>(userID: string, name: Name, data: ServerEvents[Name]): void {
  const frame = { at: lastSequence(), name, data } as ServerFrame
  connections.get(userID)?.windows.forEach(client => sendFrame(client, frame))
}

/** A user can chat with only one login at a time: a new login closes the connections of the earlier one. */
export function addConnection(userID: string, token: string, client: WebSocket): void {
  const earlier = connections.get(userID)
  if (earlier?.token === token)
    return void earlier.windows.add(client)
  sendEvent(userID, 'KICKED_OUT', { type: 'multipleAccount' })
  earlier?.windows.forEach(window => window.close())
  connections.set(userID, { token, windows: new Set([client]) })
}

export function removeConnection(userID: string, client: WebSocket): void {
  const login = connections.get(userID)
  if (login?.windows.delete(client) && !login.windows.size)
    connections.delete(userID)
}

/** Adds a message to a room and sends it to all members, also to the writer's own windows. */
export function deliverMessage(room: Room, from: string, content: Content, extra?: MessageOptions) {
  const { message, isNew } = addMessage(room, from, content, extra)
  if (isNew) {
    for (const member of room.members.keys()) {
      sendEvent(member, 'MESSAGE_RECEIVED', [toClientMessage(member, room, message)])
      sendEvent(member, 'CONVERSATION_LIST_UPDATED', [conversationOf(member, room)])
    }
  }
  return message
}
