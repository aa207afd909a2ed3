import { chatAiApi, chatFeedbackApi } from '@/api/customerChat'
import { aiChat, chatList, chatUp, reportChat } from '@/api/robot'
import { changes, reads, visit } from '../../core/writes'

const [audioId] = visit.recordingIds as [string]
const question = { audioId, promptId: '', prompt: '首付', content: '' }
const aboutCustomer = { tavoId: visit.customerId, promptId: '', prompt: '首付' }

export default [
  changes(aiChat, question),
  changes(chatAiApi, aboutCustomer),
  changes(chatFeedbackApi, async ask => ({ chatRecordId: (await ask(chatAiApi, aboutCustomer)).at(-1)!.chatRecordId, up: 1 })),
  changes(chatUp, async ask => ({ ...(await ask(aiChat, question)).at(-1)!, up: 1 })),
]

export const reading = reads(chatList, reportChat)
