import type { CallIn, Conversation } from '@/api/chat'
import { succeeded } from '@/api/endpoint'
import { emit } from '@/kit/events'
import { call, currentClient } from './client'

/** The conversations as the server last sent them, so that the app can show the list without a network, too. */
const conversations = new Map<string, Conversation>()
let isSyncCompleted = false
let isOutdated = false

/** Call it when the connection is lost. At the next sign-in the server sends all conversations: the user no longer has those that are missing then. */
export const markOutdated = () => void (isOutdated = true)

export function forgetConversations(): void {
  conversations.clear()
  isSyncCompleted = false
}

const lastTime = ({ lastMessage }: Conversation) => lastMessage?.lastTime ?? 0
const getSortedConversations = () => [...conversations.values()].sort((a, b) => lastTime(b) - lastTime(a))

function emitUpdates(): void {
  emit('CONVERSATION_LIST_UPDATED', { name: 'CONVERSATION_LIST_UPDATED', data: getSortedConversations() })
  emit('TOTAL_UNREAD_MESSAGE_COUNT_UPDATED', { name: 'TOTAL_UNREAD_MESSAGE_COUNT_UPDATED', data: countUnread() })
}

export function keepConversations(changed: Conversation[]): void {
  if (isOutdated)
    conversations.clear()
  isOutdated = false
  for (const conversation of changed)
    conversations.set(conversation.conversationID, { ...conversation, unreadCount: conversation.unreadCount ?? 0 })
  isSyncCompleted = true
  emitUpdates()
}

/** `isSyncCompleted` is false if the server has not sent the conversations yet and cannot be reached. */
export async function getConversationList() {
  await currentClient()?.settled()
  return { code: 0, data: { conversationList: getSortedConversations(), isSyncCompleted } }
}

const countUnread = () => getSortedConversations().reduce((sum, { unreadCount }) => sum + unreadCount, 0)
export const getTotalUnreadMessageCount = async () => countUnread()

export async function deleteConversation(options: CallIn<'deleteConversation'>) {
  const reply = await call('deleteConversation', options)
  if (succeeded(reply)) {
    options.conversationIDList.forEach(id => conversations.delete(id))
    emitUpdates()
  }
  return reply
}

export const setMessageRead = ({ conversationID }: { conversationID: string }) => call('setMessageRead', { conversationID })
export const clearHistoryMessage = (conversationID: string) => call('clearHistoryMessage', { conversationID })
