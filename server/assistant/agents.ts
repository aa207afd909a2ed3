import type { Me } from '../account/sessions'
import type { Agent, Answer, PastMessage, Prompt, Scope } from '@/api/agent'

const prompts = (category: string, ...texts: string[]): Prompt[] => texts.map(alias => ({ category, alias, promptId: alias }))

export const agents: Agent[] = [
  {
    id: '801',
    name: '知识库助手',
    module: 'resource',
    moduleName: '知识库',
    openingDialogue: '你好，我读过项目知识库里的全部资料，户型、配套和政策都可以问我。',
    recommendQuestions: ['108㎡三房有什么卖点？', '客户问贷款，怎么回答？'],
    recommendPrompts: [...prompts('户型', '108㎡三房有什么卖点？'), ...prompts('讲解', '项目价值点有哪些？', '接待流程是什么？', '区位交通怎么讲？', '客户问贷款，怎么回答？', '什么时候交付？')],
  },
  {
    id: '802',
    name: '客户小助理',
    module: 'customer',
    moduleName: '客户',
    recommendQuestions: ['最近四周来访的客户有哪些'],
    recommendPrompts: [...prompts('来访', '最近四周来访的客户有哪些', '最近四周的来访趋势'), ...prompts('意向', '客户意向分布'), ...prompts('小结', '最近四周的来访小结')],
  },
]

export interface Chat extends Scope {
  id: string
  userId: string
  /** The project whose customers and library the chat is about. */
  estateId: string
  agentId: string
  messages: (PastMessage & { contextId: string, lastTime: number })[]
}

/** The newest last. */
export const chats: Chat[] = []

let lastId = 0
export const nextId = () => String(++lastId)

export function startChat({ userId, estateId }: Me, { module = 'customer', bizId }: Scope): Chat {
  const { id: agentId } = agents.find(agent => agent.module === module) ?? agents[0]!
  const chat: Chat = { id: nextId(), userId, estateId, module, bizId, agentId, messages: [] }
  chats.push(chat)
  return chat
}

/** Saves the question at once, before the assistant has answered it. */
export function addQuestion({ messages }: Chat, context: string): void {
  messages.push({ role: 'user', context, contextId: nextId(), lastTime: Date.now() })
}

export function addAnswer({ messages }: Chat, answer: Answer): void {
  messages.push({ ...answer, role: 'assistant', lastTime: Date.now() })
}
