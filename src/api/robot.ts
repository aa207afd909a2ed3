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
  /** For an answer: 1 thumb up, -1 thumb down. */
  up?: number
}

export interface RecordingQuestion {
  audioId: string
  /** Empty if the user typed the question. */
  promptId: string
  prompt: string
  /** The same question again, if the user wants another answer; otherwise empty. */
  content: string
  chatRecordId?: string
}

const { get, post } = service(services.DEFAULT)
const patient = { timeout: 120000 }

export const aiChatGet = get<undefined, { promptWords?: PromptWord[] }>('/dizev/ai/chat')
export const chatList = post<{ audioId: string }, ChatRecord[]>('/dizev/ai/chat/list')
/** The last record is the answer. */
export const aiChat = post<RecordingQuestion, ChatRecord[]>('/dizev/ai/chat/content', patient)
export const chatUp = post<ChatRecord & { up: number, desc?: string }, null>('/dizev/ai/chat/up')
export const reportChat = post<{ messages: string }, string>('/dizev/ai/report/chat', patient)
