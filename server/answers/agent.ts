import type { Chat } from '../world/agents'
import type { Me } from '../world/sessions'
import type { Answer, Block, Figures, Question } from '@/api/agent'
import { agentlist, chatCloseSse, chatList, chatRefresh, chatSse, contextDown, contextUp, createChat, gagentId, pchatHistory, pchatOpen, seeSuggested } from '@/api/agent'
import { DAY, fromDate, startOfDay } from '@/utils/date'
import { answer, refuse } from '../http'
import { maskedPhone } from '../texts'
import { agents, chats, nextId, noteAnswer, noteQuestion, startChat } from '../world/agents'
import { customers } from '../world/customers'
import { library } from '../world/library'
import { visits } from '../world/visits'

const THINKING_MS = 1200

const myCustomers = ({ userId, estateId }: Me, { bizId }: Chat) => customers.filter(customer => customer.consultantId === userId && customer.estateId === estateId && (!bizId || customer.id === bizId))
/** A question names a week, or means the last four. */
const daysOf = (question: string) => /一周|本周|7天/.test(question) ? 7 : 28

function visitsSince(me: Me, chat: Chat, days: number) {
  const ids = new Set(myCustomers(me, chat).map(({ id }) => id))
  return visits.filter(({ customerId, startTime }) => ids.has(customerId) && startTime >= startOfDay() - (days - 1) * DAY)
}
const markdown = (content: string, resource_pictures: string[] = []): Block => ({ type: 'markdown', data: { content, resource_pictures } })

function count<T>(list: T[], nameOf: (item: T) => string): Figures {
  const counts: Figures = {}
  list.forEach(item => counts[nameOf(item)] = Number(counts[nameOf(item)] ?? 0) + 1)
  return counts
}

/** What the customer agent understands. */
const skills: [RegExp, (me: Me, chat: Chat, question: string) => Block[]][] = [
  [/趋势/, (me, chat, question) => {
    const days = daysOf(question)
    const step = days / 7 * DAY
    const seen = visitsSince(me, chat, days)
    const starts = Array.from({ length: 7 }, (_, at) => startOfDay() + DAY - (7 - at) * step)
    return [
      markdown(`最近${days}天共有 **${seen.length}** 组来访：`),
      { type: 'bi', subType: 'line', data: starts.map(start => ({ [fromDate(start, 'MM/dd')]: seen.filter(({ startTime }) => startTime >= start && startTime < start + step).length })) },
    ]
  }],
  [/意向/, (me, chat) => {
    const mine = myCustomers(me, chat).toSorted((a, b) => a.intent.localeCompare(b.intent))
    return [markdown(`您名下共有 **${mine.length}** 位客户，按意向等级分布如下：`), { type: 'bi', subType: 'pie', data: [count(mine, ({ intent }) => `${intent}级`)] }]
  }],
  [/来访|客户/, (me, chat, question) => {
    const days = daysOf(question)
    const ids = new Set(visitsSince(me, chat, days).map(({ customerId }) => customerId))
    const found = myCustomers(me, chat).filter(({ id }) => ids.has(id))
    return found.length
      ? [markdown(`最近${days}天有 **${found.length}** 位客户来访：`), { type: 'list', subType: 'customer', data: found.map(({ id, name, phone, avatar }) => ({ id, name, phone: maskedPhone(phone), avatar: avatar?.url.replace('/files/', '') })) }]
      : [markdown(`最近${days}天没有客户来访。`)]
  }],
]

/** The files that share the most pairs of characters with the question. */
function findFiles(question: string, { estateId }: Me) {
  const topic = question.replace(/有什么|有哪些|是什么|怎么|客户问?|回答/g, ' ')
  const pairs = Array.from(topic, (_, at) => topic.slice(at, at + 2)).filter(pair => /^[\p{Script=Han}\d㎡]{2}$/u.test(pair))
  return library
    .filter(({ estateId: own, type, state, risk }) => own === estateId && ['doc', 'picture'].includes(type) && state === 'NORMAL' && risk === 'NORMAL')
    .map(file => ({ file, hits: pairs.filter(pair => (file.name + file.content + file.text).includes(pair)).length }))
    .filter(({ hits }) => hits >= Math.min(2, pairs.length))
    .sort((a, b) => b.hits - a.hits)
    .slice(0, 3)
    .map(({ file }) => file)
}

function readLibrary(question: string, me: Me): Block[] {
  const files = findFiles(question, me)
  const pictures = files.filter(({ type }) => type === 'picture')
  const parts = files.map(({ name, text, id }) => text ? `### ${name.replace(/\.\w+$/, '')}\n${text}` : `![${name}](resource_file://${id})`)
  return files.length ? [markdown(parts.join('\n\n'), pictures.map(({ id }) => id)), { type: 'ref', data: files.map(({ name }) => ({ type: 'doc', title: name })) }] : []
}

const chatOf = (id: string, { userId }: Me) => chats.find(chat => chat.id === id && chat.userId === userId) ?? refuse('会话不存在')
const opened = ({ id, agentId }: Chat) => ({ chatId: id, agentId })

async function reply({ chatId, context, promptId }: Question, me: Me): Promise<Answer> {
  const chat = chatOf(chatId, me)
  const question = context ?? promptId ?? ''
  noteQuestion(chat, question)
  await new Promise(resolve => setTimeout(resolve, THINKING_MS))
  const contextData = chat.module === 'resource' ? readLibrary(question, me) : skills.find(([words]) => words.test(question))?.[1](me, chat, question) ?? []
  const given: Answer = { contextId: nextId(), context: contextData.length ? JSON.stringify(contextData) : '没有相关文档，换个问法试试', contextData }
  noteAnswer(chat, given)
  return given
}

answer(agentlist, () => ({ content: agents }))
answer(gagentId, ({ id }) => agents.find(agent => agent.id === id) ?? refuse('智能体不存在'))
answer(pchatOpen, ({ module, bizId }, { userId }) => opened(chats.findLast(chat => chat.userId === userId && chat.module === module && chat.bizId === bizId) ?? startChat(userId, { module, bizId })))
answer(createChat, (scope, { userId }) => opened(startChat(userId, scope)))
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

answer(chatList, ({ module, bizId }, { userId }) => chats
  .filter(chat => chat.userId === userId && chat.module === module && chat.bizId === bizId && chat.messages.length)
  .map(({ id, agentId, messages }) => {
    const asked = messages.filter(({ role }) => role === 'user').map(({ context }) => String(context))
    return { id, name: asked[0]!, lastUserAbstract: asked.at(-1)!, lastUpdateTime: messages.at(-1)!.lastTime, agent: agents.find(agent => agent.id === agentId)! }
  })
  .reverse())

answer(seeSuggested, ({ contextId }, { userId }) => {
  const chat = chats.find(chat => chat.userId === userId && chat.messages.some(message => message.contextId === contextId)) ?? refuse('会话不存在')
  const asked = chat.messages.map(({ context }) => context)
  return { suggests: agents.find(({ id }) => id === chat.agentId)!.recommendPrompts!.map(({ alias }) => alias).filter(alias => !asked.includes(alias)).slice(0, 2) }
})

function judge(contextId: string, { userId }: Me, up: number): null {
  const message = chats.filter(chat => chat.userId === userId).flatMap(({ messages }) => messages).find(message => message.contextId === contextId) ?? refuse('会话不存在')
  message.up = message.up === up ? 0 : up
  return null
}
answer(contextUp, ({ contextId }, me) => judge(contextId, me, 1))
answer(contextDown, ({ contextId }, me) => judge(contextId, me, -1))
