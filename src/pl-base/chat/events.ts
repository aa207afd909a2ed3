/** The events of the chat client. The app emits each one under the same name, with this name and the event's data. */
export const eventList = {
  SDK_READY: 'the client is ready for calls',
  SDK_NOT_READY: 'the client is no longer ready',
  MESSAGE_RECEIVED: 'new messages arrived',
  MESSAGE_MODIFIED: 'a message was modified',
  MESSAGE_REVOKED: 'a message was recalled',
  MESSAGE_READ_BY_PEER: 'the peer read one-to-one messages',
  MESSAGE_READ_RECEIPT_RECEIVED: 'read receipts arrived',
  MESSAGE_EXTENSIONS_UPDATED: 'message extensions changed',
  MESSAGE_EXTENSIONS_DELETED: 'message extensions were deleted',
  CONVERSATION_LIST_UPDATED: 'the conversation list changed',
  TOTAL_UNREAD_MESSAGE_COUNT_UPDATED: 'the total unread count changed',
  CONVERSATION_GROUP_LIST_UPDATED: 'conversation groups changed',
  CONVERSATION_IN_GROUP_UPDATED: 'conversations inside a conversation group changed',
  GROUP_LIST_UPDATED: 'the joined-group list changed',
  GROUP_ATTRIBUTES_UPDATED: 'group attributes changed',
  GROUP_COUNTER_UPDATED: 'a group counter changed',
  TOPIC_CREATED: 'a topic was created',
  TOPIC_DELETED: 'a topic was deleted',
  TOPIC_UPDATED: 'a topic\'s profile changed',
  PROFILE_UPDATED: 'the profile of the user or of a friend changed',
  USER_STATUS_UPDATED: 'the status of a subscribed user changed',
  BLACKLIST_UPDATED: 'the block list changed',
  FRIEND_LIST_UPDATED: 'the friend list changed',
  FRIEND_GROUP_LIST_UPDATED: 'friend groups changed',
  FRIEND_APPLICATION_LIST_UPDATED: 'friend requests changed',
  KICKED_OUT: 'the account signed in elsewhere',
  ERROR: 'the client met an error',
  NET_STATE_CHANGE: 'the network state changed',
} as const

export type ChatEvent = keyof typeof eventList
export interface ChatEventPayload<Data> { name: ChatEvent, data: Data }
