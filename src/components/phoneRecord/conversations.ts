import type { Uploaded } from '@/pl-base/utils/sliceFile'
import { get, set } from '@/kit/storage'
import { getToken, getUserInfoSync, persistPrefix } from '@/pl-base/utils/storage'

/** A talk recorded with the phone. From its first second on it belongs to a user and a project, whoever is signed in later. */
export interface Conversation {
  id: string
  userId: string
  userName: string
  estateId?: string
  tenantId?: string
  startTime: number
  /** The kept file and how long it sounds, in ms; a running one has neither yet. */
  file?: string
  ms?: number
  /** Once the file lies with the server, which still has to hear what it is. */
  stored?: Uploaded
}

const KEY = `${persistPrefix}PHONE_RECORDINGS`

/** What runs, or still has to be uploaded; it outlives the app's end and every sign-out. */
export const conversations = () => get<Conversation[]>(KEY) ?? []

export const forget = ({ id }: Conversation) => set(KEY, conversations().filter(other => other.id !== id))

export function remember(conversation: Conversation): Conversation {
  forget(conversation)
  set(KEY, [...conversations(), conversation])
  return conversation
}

export const isOwn = ({ userId }: Conversation) => Boolean(getToken()) && getUserInfoSync().id === userId
