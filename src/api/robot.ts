import { service } from './endpoint'
import { services } from './services'

export interface PromptWord { promptId: string | number, alias: string }

/** A question about a recording, or its answer. */
export interface ChatRecord {
  chatRecordId: string
  /** 1 asked, 0 answered. */
  direct: 0 | 1
  content: string
  time: string
  promptId?: string
  /** 1 and -1: which thumb an answer got. */
  up?: number
}

export interface RecordingQuestion {
  audioId: string
  /** Empty for what the user wrote. */
  promptId: string
  prompt: string
  /** The question again, when another answer is wanted. */
  content: string
  chatRecordId?: string
}

const { get, post } = service(services.DEFAULT)
const patient = { timeout: 120000 }

export const aiChatGet = get<undefined, { promptWords?: PromptWord[] }>('/dizev/ai/chat')
export const chatList = post<{ audioId: string }, ChatRecord[]>('/dizev/ai/chat/list')
/** The answer comes last. */
export const aiChat = post<RecordingQuestion, ChatRecord[]>('/dizev/ai/chat/content', patient)
export const chatUp = post<ChatRecord & { up: number, desc?: string }, null>('/dizev/ai/chat/up')
export const reportChat = post<{ messages: string }, string>('/dizev/ai/report/chat', patient)
