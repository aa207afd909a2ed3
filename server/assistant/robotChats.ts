import type { Recording } from '../recordings/recordings'
import type { ChatRecord, PromptWord } from '@/api/robot'

/** Questions that a recording can answer. Sentences with the `words` are quoted; `lead` begins the answer. */
const topics: [question: string, words: RegExp, lead: string][] = [
  ['购房目的', /自己住|给父母|换个大/, '客户买房是为了自住改善'],
  ['工作地', /上班/, '客户在市区上班，通勤靠地铁'],
  ['收入情况', /月供|首付/, '客户没有直接说收入，但对首付和月供很在意'],
  ['购房预算', /预算|多少钱|首付/, '客户觉得四房的总价有点超预算'],
  ['客户白描', /孩子|做饭|上班/, '一对带孩子的夫妻，在家做饭多，每天坐地铁上班'],
  ['贷款比例', /首付/, '客户在问最低首付，倾向多贷款'],
  ['家庭结构', /孩子|父母/, '夫妻带一个明年上小学的孩子'],
  ['客户的主要抗性', /超预算|便宜|涨吗/, '主要是价格：超出预算，并且在和隔壁楼盘比较'],
  ['客户关注什么', /学区|初中|地铁|停车位|客厅/, '客户先问学区，再问户型、交通和车位'],
  ['竞品情况', /隔壁|便宜/, '客户同时在看隔壁便宜两千的楼盘'],
  ['下一步怎么跟进', /样板间|楼层|算账/, '客户愿意看样板间并坐下来算账，可以先留一套中间楼层'],
]

export const promptWords: PromptWord[] = topics.map(([alias], at) => ({ promptId: String(7001 + at), alias }))

const isCustomer = (role?: number) => role !== -1
const MAX_QUOTES = 3

/** The pairs of characters that show what a question is about. */
function pairsOf(question: string): string[] {
  const letters = [...question.replace(/客户|什么|多少|怎么|有没有|是不是/g, ' ')]
  const pairs = letters.map((_, at) => letters.slice(at, at + 2).join(''))
  return pairs.filter(pair => /^\p{Script=Han}{2}$/u.test(pair))
}

/** Answers a question with what the customers said, in their own words. */
export function answerFromRecording({ transcriptList }: Recording, question: string): string {
  const topic = topics.find(([name]) => question.includes(name))
  const pairs = pairsOf(question)
  const isAbout = (text: string) => topic ? topic[1].test(text) : pairs.some(pair => text.includes(pair))
  const quotes = transcriptList.filter(({ role, text }) => isCustomer(role) && isAbout(text)).slice(0, MAX_QUOTES).map(({ text }) => `“${text}”`)
  return quotes.length ? `${topic?.[2] ?? '客户在录音里提到了这些'}。\n客户原话：${quotes.join('')}` : '这段录音里没有提到，换个问题试试'
}

/** Each user's questions and answers about a recording or a customer, the oldest first. */
export const chats = new Map<string, ChatRecord[]>()

export function chatAbout(audioId: string, userId: string): ChatRecord[] {
  const key = `${userId}-${audioId}`
  if (!chats.has(key))
    chats.set(key, [])
  return chats.get(key)!
}

export const answersOf = (userId: string) => [...chats].filter(([key]) => key.startsWith(`${userId}-`)).flatMap(([, records]) => records)
