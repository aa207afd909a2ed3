import type { CallIn, Conversation } from '@/api/chat'
import { succeeded } from '@/api/endpoint'
import { emit } from '@/kit/events'
import { call, currentClient } from './client'

/** As the server last told them, so that the list is there without a network too. */
const known = new Map<string, Conversation>()
let isSyncCompleted = false

export function forgetConversations(): void {
  known.clear()
  isSyncCompleted = false
}

const lastTime = ({ lastMessage }: Conversation) => lastMessage?.lastTime ?? 0
const latestFirst = () => [...known.values()].sort((a, b) => lastTime(b) - lastTime(a))

function announce(): void {
  emit('CONVERSATION_LIST_UPDATED', { name: 'CONVERSATION_LIST_UPDATED', data: latestFirst() })
  emit('TOTAL_UNREAD_MESSAGE_COUNT_UPDATED', { name: 'TOTAL_UNREAD_MESSAGE_COUNT_UPDATED', data: total() })
}

export function keepConversations(changed: Conversation[]): void {
  for (const conversation of changed)
    known.set(conversation.conversationID, { ...conversation, unreadCount: conversation.unreadCount ?? 0 })
  isSyncCompleted = true
  announce()
}

/** `isSyncCompleted` is false when the server has told none yet and cannot be reached. */
export async function getConversationList() {
  await currentClient()?.settled()
  return { code: 0, data: { conversationList: latestFirst(), isSyncCompleted } }
}

const total = () => latestFirst().reduce((sum, { unreadCount }) => sum + unreadCount, 0)
export const getTotalUnreadMessageCount = async () => total()

export async function deleteConversation(options: CallIn<'deleteConversation'>) {
  const reply = await call('deleteConversation', options)
  if (succeeded(reply)) {
    options.conversationIDList.forEach(id => known.delete(id))
    announce()
  }
  return reply
}

export const setMessageRead = ({ conversationID }: { conversationID: string }) => call('setMessageRead', { conversationID })
export const clearHistoryMessage = (conversationID: string) => call('clearHistoryMessage', { conversationID })
