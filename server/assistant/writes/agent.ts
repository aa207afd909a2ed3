import type { Ask } from '../../core/asUser'
import {
  agentlist,
  chatCloseSse,
  chatList,
  chatRefresh,
  chatSse,
  contextDown,
  contextUp,
  createChat,
  pchatHistory,
  pchatOpen,
} from '@/api/agent'
import { changes, reads } from '../../core/writes'

const question = async (ask: Ask) => ({ chatId: (await ask(createChat, { module: 'customer' })).chatId, context: '意向' })

const answered = async (ask: Ask) => ({ contextId: (await ask(chatSse, await question(ask))).contextId, feedback: '' })

export default [
  changes(createChat, { module: 'customer' }, { open: 'anyone' }),
  changes(pchatOpen, { module: 'resource' }, { open: 'anyone' }),
  changes(chatSse, question),
  changes(chatRefresh, question),
  changes(contextUp, answered),
  changes(contextDown, answered),
]

export const reading = reads(agentlist, chatCloseSse, chatList, pchatHistory)
