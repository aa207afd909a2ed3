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
/** The answer comes last. */
export const chatAiApi = post<CustomerQuestion, ChatRecord[]>('/ai/chat/send', { timeout: 120000 })
/** 1 and -1: which thumb an answer got. */
export const chatFeedbackApi = post<{ chatRecordId: string, up: number }, null>('/ai/chat/feedback')
