import type { ChatRecord, PromptWord } from './robot'
import { service } from './endpoint'
import { services } from './services'

/** Questions to the model about a customer, answered from their recordings. */

interface OfCustomer { tavoId: string }
/** As about a recording: see `RecordingQuestion`. */
export interface CustomerQuestion extends OfCustomer { promptId: string, prompt: string, chatRecordId?: string }

const { get, post } = service(services.CUSTOMER)

export const getTagListApi = get<undefined, PromptWord[]>('/ai/chat/prompts')
export const getChatListApi = get<OfCustomer, ChatRecord[]>('/ai/chat/records')
/** The last record is the answer. */
export const chatAiApi = post<CustomerQuestion, ChatRecord[]>('/ai/chat/send', { timeout: 120000 })
/** `up`: 1 thumb up, -1 thumb down. */
export const chatFeedbackApi = post<{ chatRecordId: string, up: number }, null>('/ai/chat/feedback')
