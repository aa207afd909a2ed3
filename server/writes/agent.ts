import type { Ask } from '../asUser'
import { agentlist, chatList, chatRefresh, chatSse, createChat, pchatHistory, pchatOpen } from '@/api/agent'
import { changes, reads } from '../writes'

const question = async (ask: Ask) => ({ chatId: (await ask(createChat, { module: 'customer' })).chatId, context: '意向' })

export default [
  changes(createChat, { module: 'customer' }, { open: 'anyone' }),
  changes(pchatOpen, { module: 'resource' }, { open: 'anyone' }),
  changes(chatSse, question),
  changes(chatRefresh, question),
]

export const reading = reads(agentlist, chatList, pchatHistory)
