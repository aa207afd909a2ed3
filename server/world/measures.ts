import type { Figures, FiguresQuery, Stage } from './figures'
import type { UsageDay } from './usage'
import type { Visit } from './visits'
import type { Person as Consultant, UsageFigures } from '@/api/analytics'
import { fromDate, toTime } from '@/utils/date'
import { toDay } from '@/utils/day'
import { consultantOf, groupBy, hitsOfVisit, stageOf, teamOf } from './figures'
import { models, talkPoints } from './models'
import { people } from './people'
import { usageDays } from './usage'
import { minutesOf } from './visits'

/** What is usual in the trade. */
export const BENCHMARKS = { minutes: 45, execution: 72 }

export const percent = (part: number, whole: number) => whole ? Math.round(part / whole * 1000) / 10 : 0
const average = (values: number[]) => values.reduce((sum, value) => sum + value, 0) / values.length

/** How far the best and the worst lie apart, measured by what is usual among them. */
export function spread(values: (number | null)[]): number {
  const known = values.filter(value => value !== null)
  return known.length ? Math.round((Math.max(...known) - Math.min(...known)) / average(known) * 10) / 10 || 0 : 0
}

/** The period of the same length that ends where this one begins. */
export function before<Query extends FiguresQuery>(query: Query): Query {
  const [from, to] = [toTime(query.startTime!), toTime(query.endTime!)]
  return { ...query, startTime: fromDate(2 * from - to - 1000, 'yyyy-MM-dd hh:mm:ss'), endTime: fromDate(from - 1000, 'yyyy-MM-dd hh:mm:ss') }
}

/** The analysis runs every night. */
export const lastAnalysis = (time: string) => `${toDay()} ${time}`

// ── Visits ──────────────────────────────────────────────────────────────────

/** Special visits count apart. */
const normal = ({ visits }: Figures) => visits.filter(({ special }) => !special)

/** Each visit by itself, or together with the same customer's others. */
const units = (visits: Visit[], dimension = 'visit') => [...groupBy(visits, ({ id, customerId }) => dimension === 'customer' ? customerId : id).values()]

/** A customer counts once, by their latest visit. */
export function visitNumbers(figures: Figures, dimension = 'customer_num') {
  const counted = units(normal(figures), dimension === 'customer_num' ? 'customer' : 'visit').map(([latest]) => latest!)
  const inStage = (stage: Stage) => counted.filter(visit => stageOf(visit) === stage).length
  return {
    totalVisit: counted.length,
    firstVisit: inStage('first'),
    secondVisit: inStage('second'),
    manyVisit: inStage('third_more'),
    specialVisit: figures.visits.length - normal(figures).length,
  }
}

/** How long each visit took, or a customer's visits on average. */
export const minutesBy = (figures: Figures, dimension?: string) => units(normal(figures), dimension).map(own => average(own.map(minutesOf)))
export const averageMinutes = (figures: Figures, dimension?: string) => Math.round(average(minutesBy(figures, dimension))) || null

export function scoreOf(figures: Figures, dimension?: string): number | null {
  return Math.round(average(units(normal(figures), dimension).map(own => average(own.map(({ score }) => score)))) * 10) / 10 || null
}

/** The share of visits with a recording, and of customers whose form is filled in. */
export const coverage = {
  audio(figures: Figures) {
    const visits = normal(figures)
    return visits.length ? percent(visits.filter(({ recordingIds }) => recordingIds.length).length, visits.length) : null
  },
  dizev: ({ customers }: Figures) => customers.length ? percent(customers.filter(({ dizevId }) => dizevId).length, customers.length) : null,
}

const obstacles: Record<string, string> = { 价格: '价格超预算', 户型采光: '户型不合适', 学区: '学区不确定', 地铁距离: '交通不方便', 停车位: '停车位不足', 物业服务: '物业费偏高', 园林环境: '园林不满意', 升值空间: '担心不保值' }

/** What keeps customers from buying, by how many of them say so. */
export function concernsOf({ customers }: Figures) {
  return Object.entries(obstacles).map(([id, className]) => {
    const cusNumber = customers.filter(({ profile }) => profile.concerns.includes(id)).length
    return { id, className, cusNumber, rate: percent(cusNumber, customers.length) }
  }).filter(({ cusNumber }) => cusNumber).sort((a, b) => b.cusNumber - a.cusNumber)
}

// ── People ──────────────────────────────────────────────────────────────────

const worksHere = (estateId: string, receives: boolean) => people.filter(({ posts }) => posts.some(({ userStatus, estates }) => userStatus && estates.some(estate => estate.estateId === estateId && (estate.role === 'consultant') === receives)))

export type Ranked = Consultant & { value: number | null }

/** A measure for each consultant of the project; none for those who received nobody. */
export function perConsultant(estateId: string, figures: Figures, measure: (own: Figures) => number | null): Ranked[] {
  const own = figures.by(consultantOf)
  return worksHere(estateId, true).map(({ id, name, avatar }) => {
    const theirs = own.get(id)
    return { userId: id, userName: name, avatar, teamName: teamOf({ userId: id, estateId })?.name ?? '', value: theirs ? measure(theirs) : null }
  })
}

/** The best first, or the worst; whoever has no value comes last. */
export function rank<Row extends { value: number | null }>(rows: Row[], order = 'best'): Row[] {
  const sign = order === 'worst' ? 1 : -1
  return [...rows].sort((a, b) => Number(a.value === null) - Number(b.value === null) || sign * (a.value! - b.value!))
}

function usageSums(staff: string[], { startTime = '', endTime = '' }: FiguresQuery) {
  const [from, to] = [startTime.slice(0, 10), endTime.slice(0, 10)]
  const days = usageDays.filter(({ userId, day }) => staff.includes(userId) && day >= from && day <= to)
  const sum = (of: (day: UsageDay) => number) => days.reduce((total, day) => total + of(day), 0)
  return {
    usage: Math.round(sum(({ minutes }) => minutes) / days.length) || 0,
    review: Math.round(sum(({ reviewedMinutes }) => reviewedMinutes) / 6) / 10,
    learn: sum(({ studies }) => studies),
    share: sum(({ shares }) => shares),
    cusComment: sum(({ customerComments }) => customerComments),
    audioComment: sum(({ recordingComments }) => recordingComments),
  }
}

/** How consultants, or managers, used the app. A figure that fell since the period before is negative. */
export function usageIn(estateId: string, query: FiguresQuery, consultants: boolean): UsageFigures {
  const staff = worksHere(estateId, consultants).map(({ id }) => id)
  const [now, former] = [usageSums(staff, query), usageSums(staff, before(query))]
  for (const key of Object.keys(now) as (keyof UsageFigures)[])
    now[key] *= now[key] < former[key] ? -1 : 1
  return now
}

// ── Talk ────────────────────────────────────────────────────────────────────

export const pointsOf = (modelId: string) => talkPoints.filter(point => point.modelId === modelId)

/** How many of the talk points were told, of those that each recorded visit, or each customer, should have heard. */
export function executionOf({ visits }: Figures, points: { id: string }[], dimension?: string): number | null {
  const told = units(visits.filter(({ recordingIds }) => recordingIds.length), dimension).map(own => new Set(own.flatMap(hitsOfVisit).map(({ speechId }) => speechId)))
  return told.length && points.length ? percent(told.reduce((sum, ids) => sum + points.filter(({ id }) => ids.has(id)).length, 0), told.length * points.length) : null
}

function hitsIn({ visits }: Figures, category: number) {
  const ids = models.filter(({ modelCategory }) => modelCategory === category).map(({ id }) => id)
  return visits.flatMap(hitsOfVisit).filter(({ modelId }) => ids.includes(modelId))
}

/** The words by which talk points were told, of one point or of all. */
export function hotWordsOf(figures: Figures, speechId = '') {
  const words = hitsIn(figures, 1).filter(hit => !speechId || hit.speechId === speechId).flatMap(({ matches }) => matches)
  return [...groupBy(words, word => word)].map(([ruleName, { length: num }]) => ({ ruleName, num })).sort((a, b) => b.num - a.num)
}

const verdicts: Record<string, number> = { effective: 1, invalid: 0, review: -1 }

/** The risk points touched, those of one verdict or of all. */
export function risksOf(figures: Figures, verdict = 'all') {
  const found = hitsIn(figures, 3).filter(({ checkStatus }) => verdict === 'all' || checkStatus === verdicts[verdict])
  return [...groupBy(found, ({ speechId }) => speechId)].map(([speechId, hits]) => ({ speechId, speechName: hits[0]!.speechName, num: hits.length })).sort((a, b) => b.num - a.num)
}
