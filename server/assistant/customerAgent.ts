import type { Me } from '../account/sessions'
import type { Figures } from '../analytics/figures'
import type { Customer } from '../customers/customers'
import type { Chat } from './agents'
import type { Block, Figures as Counts, VisitSummary } from '@/api/agent'
import { DAY, fromDate, startOfDay } from '@/utils/date'
import { visitStatusEnum } from '@/utils/labels/visit'
import { figuresOf } from '../analytics/figures'
import { maskedPhone } from '../core/texts'
import { customerFor } from '../customers/customerAccess'
import { customersInGroup } from '../customers/customerGroups'
import { customerOf } from '../customers/customers'
import { visitStatusOf } from '../customers/customerVisits'
import { isRecorded, minutesOf } from '../visits/visits'

/** How many days a question is about: 7 if it names a week, otherwise 28. */
const daysOf = (question: string) => /一周|本周|7天/.test(question) ? 7 : 28

/** The customers that a chat or a question is about: a single one, or all in the user's customer book. */
const customersAbout = (me: Me, { bizId }: Chat) => bizId ? [customerFor(me, bizId)] : customersInGroup(me, '0')

function figuresSince(me: Me, { bizId }: Chat, days: number): Figures {
  const startTime = fromDate(startOfDay() - (days - 1) * DAY, 'yyyy-MM-dd hh:mm:ss')
  const about = bizId && customerFor(me, bizId)
  return figuresOf(me.estateId, { startTime, ...about ? { isCounted: ({ customerId }) => customerId === about.id } : { me } })
}

const markdown = (content: string): Block => ({ type: 'markdown', data: { content } })
const toListedCustomer = ({ id, name, phone, avatar }: Customer) => ({ id, name, phone: maskedPhone(phone), avatar: avatar?.url.replace('/files/', '') })

function count<Item>(list: Item[], nameOf: (item: Item) => string): Counts {
  const counts: Counts = {}
  list.forEach(item => counts[nameOf(item)] = Number(counts[nameOf(item)] ?? 0) + 1)
  return counts
}

const MAX_VISITS = 5

function summaryOf({ visits, customers }: Figures, days: number): VisitSummary {
  return {
    summary: visits.length ? `最近${days}天有${customers.length}位客户来访，共${visits.length}组接待。` : `最近${days}天没有客户来访。`,
    details: visits.slice(0, MAX_VISITS).map((visit) => {
      const { name, profile: { concerns } } = customerOf(visit.customerId)!
      const facts = [
        visit.special ? `特殊来访（${visit.special.specialReason}）` : visitStatusEnum[visitStatusOf(visit.order)],
        ...isRecorded(visit) ? [`接待${minutesOf(visit)}分钟`] : [],
        ...concerns.length ? [`关注${concerns.join('、')}`] : [],
      ]
      return { visitId: visit.id, description: `${fromDate(visit.startTime, 'MM月dd日')} ${name}：${facts.join('，')}` }
    }),
  }
}

/** The words that the customer agent understands, and how it answers: with a summary, or in blocks. */
const skills: [RegExp, (me: Me, chat: Chat, question: string) => VisitSummary | Block[]][] = [
  [/小结|总结/, (me, chat, question) => summaryOf(figuresSince(me, chat, daysOf(question)), daysOf(question))],
  [/趋势/, (me, chat, question) => {
    const days = daysOf(question)
    const step = days / 7 * DAY
    const { visits } = figuresSince(me, chat, days)
    const visitsFrom = (start: number) => visits.filter(({ startTime }) => startTime >= start && startTime < start + step).length
    const starts = Array.from({ length: 7 }, (_, at) => startOfDay() + DAY - (7 - at) * step)
    return [
      markdown(`最近${days}天共有 **${visits.length}** 组来访：`),
      { type: 'bi', subType: 'line', data: starts.map(start => ({ [fromDate(start, 'MM/dd')]: visitsFrom(start) })) },
    ]
  }],
  [/意向/, (me, chat) => {
    const customers = customersAbout(me, chat).toSorted((a, b) => a.intent.localeCompare(b.intent))
    const levels = count(customers, ({ intent }) => intent ? `${intent}级` : '未评级')
    return [markdown(`共有 **${customers.length}** 位客户，按意向等级分布如下：`), { type: 'bi', subType: 'pie', data: [levels] }]
  }],
  [/来访|客户/, (me, chat, question) => {
    const days = daysOf(question)
    const { customers } = figuresSince(me, chat, days)
    return customers.length
      ? [markdown(`最近${days}天有 **${customers.length}** 位客户来访：`), { type: 'list', subType: 'customer', data: customers.map(toListedCustomer) }]
      : [markdown(`最近${days}天没有客户来访。`)]
  }],
]

export function answerAboutCustomers(me: Me, chat: Chat, question: string): VisitSummary | Block[] {
  const bizId = chat.bizId || customersInGroup(me, '0').find(({ name }) => question.includes(name))?.id
  // A question that only names a customer gets a summary of the visits.
  const [, runSkill] = skills.find(([words]) => words.test(question)) ?? (bizId ? skills[0]! : [])
  return runSkill?.(me, { ...chat, bizId }, question) ?? []
}
