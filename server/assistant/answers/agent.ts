import type { Me } from '../../account/sessions'
import type { Chat } from '../agents'
import type { Answer, Block, Question, Scope } from '@/api/agent'
import {
  agentlist,
  chatCloseSse,
  chatList,
  chatRefresh,
  chatSse,
  contextDown,
  contextUp,
  createChat,
  gagentId,
  pchatHistory,
  pchatOpen,
  seeSuggested,
} from '@/api/agent'
import { answer, refuse } from '../../core/http'
import { isReadable, library } from '../../library/library'
import { addAnswer, addQuestion, agents, chats, nextId, startChat } from '../agents'
import { answerAboutCustomers } from '../customerAgent'

const THINKING_MS = 1200

const markdown = (content: string, resource_pictures: string[] = []): Block => ({ type: 'markdown', data: { content, resource_pictures } })

/** The files that share the most pairs of characters with the question. */
function findFiles(question: string, { estateId }: Me) {
  const topic = question.replace(/有什么|有哪些|是什么|怎么|客户问?|回答/g, ' ')
  const pairs = Array.from(topic, (_, at) => topic.slice(at, at + 2)).filter(pair => /^[\p{Script=Han}\d㎡]{2}$/u.test(pair))
  return library
    .filter(file => file.estateId === estateId && ['doc', 'picture'].includes(file.type) && isReadable(file))
    .map(file => ({ file, hits: pairs.filter(pair => (file.name + file.content + file.text).includes(pair)).length }))
    .filter(({ hits }) => hits >= (Math.min(2, pairs.length) || 1))
    .sort((a, b) => b.hits - a.hits)
    .slice(0, 3)
    .map(({ file }) => file)
}

function readLibrary(question: string, me: Me): Block[] {
  const files = findFiles(question, me)
  const pictures = files.filter(({ type }) => type === 'picture')
  const parts = files.map(({ name, text, id }) => text ? `### ${name.replace(/\.\w+$/, '')}\n${text}` : `![${name}](resource_file://${id})`)
  const references: Block = { type: 'ref', data: files.map(({ name }) => ({ type: 'doc', title: name })) }
  return files.length ? [markdown(parts.join('\n\n'), pictures.map(({ id }) => id)), references] : []
}

const chatOf = (id: string, { userId }: Me) => chats.find(chat => chat.id === id && chat.userId === userId) ?? refuse('会话不存在')
const toChatIds = ({ id, agentId }: Chat) => ({ chatId: id, agentId })
const agentOf = ({ agentId }: Chat) => agents.find(({ id }) => id === agentId)!

/** The user's chats with the assistant about one subject in the current project, the newest last. */
function chatsAbout({ module, bizId }: Scope, { userId, estateId }: Me): Chat[] {
  const userChats = chats.filter(chat => chat.userId === userId && chat.estateId === estateId)
  return userChats.filter(chat => chat.module === module && chat.bizId === bizId)
}

/** The user's chat that contains this message. */
function chatWith(contextId: string, { userId }: Me): Chat {
  const holds = ({ messages }: Chat) => messages.some(message => message.contextId === contextId)
  return chats.find(chat => chat.userId === userId && holds(chat)) ?? refuse('会话不存在')
}

async function reply({ chatId, context, promptId }: Question, me: Me): Promise<Answer> {
  const chat = chatOf(chatId, me)
  const question = context ?? promptId ?? ''
  addQuestion(chat, question)
  await new Promise(resolve => setTimeout(resolve, THINKING_MS))
  const content = chat.module === 'resource' ? readLibrary(question, me) : answerAboutCustomers(me, chat, question)
  const newAnswer: Answer = {
    contextId: nextId(),
    ...Array.isArray(content) ? { context: content.length ? JSON.stringify(content) : '没有相关文档，换个问法试试', contextData: content } : { context: content },
  }
  addAnswer(chat, newAnswer)
  return newAnswer
}

answer(agentlist, () => ({ content: agents }))
answer(gagentId, ({ id }) => agents.find(agent => agent.id === id) ?? refuse('智能体不存在'))
answer(pchatOpen, (scope, me) => toChatIds(chatsAbout(scope, me).at(-1) ?? startChat(me, scope)))
answer(createChat, (scope, me) => toChatIds(startChat(me, scope)))
answer(chatSse, reply)
answer(chatCloseSse, ({ chatId }, me) => {
  chatOf(chatId, me)
  return null
})
answer(chatRefresh, (question, me) => {
  const { messages } = chatOf(question.chatId, me)
  messages.splice(messages.findLastIndex(({ role }) => role === 'user'))
  return reply(question, me)
})

answer(pchatHistory, ({ chatId, lastTime, page, size }, me) => {
  const past = chatOf(chatId, me).messages.filter(message => message.lastTime < lastTime).toReversed()
  return { content: past.slice((page - 1) * size, page * size), totalPages: Math.ceil(past.length / size) }
})

answer(chatList, (scope, me) => chatsAbout(scope, me)
  .filter(({ messages }) => messages.length)
  .map((chat) => {
    const { id, messages } = chat
    const questions = messages.filter(({ role }) => role === 'user').map(({ context }) => String(context))
    return {
      id,
      name: questions[0]!,
      lastUserAbstract: questions.at(-1)!,
      lastUpdateTime: messages.at(-1)!.lastTime,
      agent: agentOf(chat),
    }
  })
  .reverse())

answer(seeSuggested, ({ contextId }, me) => {
  const chat = chatWith(contextId, me)
  const texts = chat.messages.map(({ context }) => context)
  const questions = agentOf(chat).recommendPrompts!.map(({ alias }) => alias)
  return { suggests: questions.filter(question => !texts.includes(question)).slice(0, 2) }
})

function rateAnswer(contextId: string, me: Me, up: number): null {
  const message = chatWith(contextId, me).messages.find(message => message.contextId === contextId)!
  message.up = message.up === up ? 0 : up
  return null
}
answer(contextUp, ({ contextId }, me) => rateAnswer(contextId, me, 1))
answer(contextDown, ({ contextId }, me) => rateAnswer(contextId, me, -1))
