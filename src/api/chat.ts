import type { ChatCredentials } from './account'
import type { Envelope } from './endpoint'
import { service } from './endpoint'

/** What the chat client and the chat server send each other, over one web socket at this path. */
export const CHAT_PATH = '/chat/socket'

/** One-to-one, a group, or the server's own conversation with the user, which no page shows. */
export type ChatType = 'C2C' | 'GROUP' | '@SYSTEM'

export interface ImageInfo { url: string, width: number, height: number }

/** The content of each kind of message. */
export interface Payloads {
  TextElem: { text: string }
  /** The full picture, then the one shown in the chat. */
  ImageElem: { imageInfoArray: ImageInfo[] }
  SoundElem: { url: string, second: number }
  /** The JSON text of a card or notice, see `Card` in `src/components/chat/messageKinds.ts`. Only the server sends these. */
  CustomElem: { data: string }
  /** `operationType` is a key of `operationTypeMap` in `src/utils/msg.ts`. */
  GroupTipElem: { operationType: number, memberList?: { userID: string, nick: string }[], newGroupProfile?: { groupName: string } }
  GroupSystemNoticeElem: object
}

export type ElementType = keyof Payloads
type ContentOf<Type extends ElementType> = { [T in Type]: { type: T, payload: Payloads[T] } }[Type]
export type Content = ContentOf<ElementType>

interface MessageFacts {
  /** Set by the sender's client, and kept by the server in its answer, its events and the history. Without it, the sender would see a message twice, and a message that is sent again would arrive twice. */
  ID: string
  conversationID: string
  conversationType: ChatType
  from: string
  to: string
  nick: string
  avatar: string
  flow: 'in' | 'out'
  /** In seconds. */
  time: number
  /** The number by which messages are sorted. The server sets it, so the user's own message has no number until it has arrived there. */
  sequence?: number
  status: 'unSend' | 'success' | 'fail'
  /** JSON text: the people whom the message mentions, by their accounts. "MSG_AT_ALL" means everybody. */
  cloudCustomData: string
  /** The text of a `GroupSystemNoticeElem`. The list of conversations also shows it for a card or tip that has no text of its own. */
  messageForShow?: string
  /** How much of its file has been uploaded, from 0 to 1, while it is sent. */
  progress?: number
}

export type MessageOf<Type extends ElementType> = MessageFacts & ContentOf<Type>
export type Message = MessageOf<ElementType>

export interface UserProfile {
  userID: string
  nick: string
  avatar: string
  /** "Tag_Profile_Custom_UserId": the person's id in the staff directory. "…_Type": only a "USER" can get messages. */
  profileCustomField: { key: string, value: string }[]
}

export interface GroupSettings {
  name: string
  avatar: string
  introduction: string
  notification: string
  muteAllMembers: boolean
  joinOption: string
  inviteOption: string
}

export interface GroupProfile extends GroupSettings {
  groupID: string
  memberCount: number
  selfInfo: { role: 'Owner' | 'Member' }
}

export interface Conversation {
  /** The type, followed by the account or the group. */
  conversationID: string
  type: ChatType
  unreadCount: number
  /** `lastTime` is the time of this message, in seconds. */
  lastMessage?: Message & { lastTime: number }
  userProfile?: UserProfile
  groupProfile?: GroupProfile
}

interface Call<In, Out = null> { in: In, out: Out }
interface OneGroup { groupID: string }

/** The client's requests. The first one must be `login`. */
export interface ChatCalls {
  /** `after`: the last `at` that this client has received. The server then sends the messages that came later. */
  login: Call<ChatCredentials & { after?: number }, UserProfile>
  heartbeat: Call<undefined>
  /** The token with which notices reach this phone while the app is closed or in the background. */
  registerPush: Call<{ token: string, platform: string }>
  sendMessage: Call<Pick<Message, 'ID' | 'conversationID' | 'cloudCustomData'> & Content, Message>
  /** A page of history, the oldest message first. `nextReqMessageID` asks for the next page. */
  getMessageList: Call<{ conversationID: string, nextReqMessageID?: string }, { messageList: Message[], nextReqMessageID: string }>
  setMessageRead: Call<{ conversationID: string }>
  sendMessageReadReceipt: Call<Pick<Message, 'ID' | 'conversationID'>[]>
  clearHistoryMessage: Call<{ conversationID: string }>
  deleteConversation: Call<{ conversationIDList: string[], clearHistoryMessage?: boolean }>
  getUserProfile: Call<{ userIDList: string[] }, UserProfile[]>
  createGroup: Call<GroupSettings & { memberList: { userID: string }[] }, { group: GroupProfile }>
  updateGroupProfile: Call<OneGroup & GroupSettings, { group: GroupProfile }>
  getGroupProfile: Call<OneGroup, { group: GroupProfile }>
  quitGroup: Call<OneGroup>
  dismissGroup: Call<OneGroup>
  getGroupMemberList: Call<OneGroup & { count: number, offset: number }, { memberList: (Omit<UserProfile, 'profileCustomField'> & GroupProfile['selfInfo'])[] }>
  addGroupMember: Call<OneGroup & { userIDList: string[] }>
  deleteGroupMember: Call<OneGroup & { userIDList: string[] }>
}

export type CallName = keyof ChatCalls
export type CallIn<Name extends CallName> = ChatCalls[Name]['in']
export type CallOut<Name extends CallName> = ChatCalls[Name]['out']

/** What the server sends without a request. */
export interface ServerEvents {
  MESSAGE_RECEIVED: Message[]
  /** The conversations that have changed. At each sign-in the server sends all of them before it answers, also an empty list: without them, the app says that loading has failed. */
  CONVERSATION_LIST_UPDATED: Conversation[]
  MESSAGE_READ_BY_PEER: { conversationID: string }
  MESSAGE_READ_RECEIPT_RECEIVED: { ID: string, userID: string }[]
  KICKED_OUT: { type: 'multipleAccount' }
}

export interface CallFrame { id: number, name: CallName, input: unknown }
/** `at` is the number of the newest message on the server. When the client signs in again, it sends back the last `at`. */
export type ServerFrame = { at: number } & (
  | Envelope & { id: number }
  | { [Name in keyof ServerEvents]: { name: Name, data: ServerEvents[Name] } }[keyof ServerEvents]
)

/** The file of a picture or a voice message is uploaded before the message is sent. */
export const uploadMedia = service('/chat').file<{ file: unknown, onProgress?: (share: number) => void }, { url: string }>('/upload', { toast: 'none' })
