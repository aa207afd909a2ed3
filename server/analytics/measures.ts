import type { Me } from '../account/sessions'
import type { TalkPoint } from '../models/models'
import type { Visit } from '../visits/visits'
import type { Figures, FiguresQuery, Stage } from './figures'
import type { UsageDay } from './usage'
import type { Band, Person as Consultant, UsageFigures } from '@/api/analytics'
import { fromDate, toTime } from '@/utils/date'
import { addDays, addMonths, monthOf, periodOfDays, toDay } from '@/utils/day'
import { isManager, managersOf, people, staffIn } from '../account/people'
import { projectOf } from '../account/places'
import { assessmentOf } from '../assessment/assessments'
import { pointsOfVisit } from '../customers/focusPoints'
import { scoreOfVisit } from '../customers/serviceScores'
import { RISKS, SALES } from '../models/models'
import { studiesIn } from '../scripts/essays'
import { counts, hitsIn, hitsOfVisit, isHeard, shareTold } from '../visits/visitFacts'
import { isRecorded, minutesOf } from '../visits/visits'
import { consultantOf, groupBy, stageCounted, teamOf } from './figures'
import { usageDays } from './usage'

/** What is usual in the trade. */
export const BENCHMARKS = { minutes: 45, execution: 72 }

export const percent = (part: number, whole: number) => whole ? Math.round(part / whole * 1000) / 10 : 0
/** In percent, against an earlier value. */
export const growth = (now: number, former: number) => percent(now - former, former)
const average = (values: number[]) => values.reduce((sum, value) => sum + value, 0) / values.length

/** How far the best and the worst lie apart, measured by what is usual among them. */
export function spread(values: (number | null)[]): number {
  const known = values.filter(value => value !== null)
  return known.length ? Math.round((Math.max(...known) - Math.min(...known)) / average(known) * 10) / 10 || 0 : 0
}

/** The same days of the month before, or the period of the same length that ends where this one begins. */
export function before<Query extends FiguresQuery>(query: Query): Query {
  const [first, last] = [toDay(query.startTime!), toDay(query.endTime!)]
  const [from, to] = [toTime(query.startTime!), toTime(query.endTime!)]
  if (query.dateType === 'month' && first === monthOf(last)[0]) {
    const end = last === monthOf(last)[1] ? addDays(first, -1) : addMonths(last, -1)
    return { ...query, ...periodOfDays([monthOf(end)[0], end]) }
  }
  return { ...query, startTime: fromDate(2 * from - to - 1000, 'yyyy-MM-dd hh:mm:ss'), endTime: fromDate(from - 1000, 'yyyy-MM-dd hh:mm:ss') }
}

/** The analysis runs once a day, at the time named. */
export function lastAnalysis(time: string): string {
  const today = `${toDay()} ${time}`
  return toTime(`${today}:00`) > Date.now() ? `${addDays(toDay(), -1)} ${time}` : today
}

// ── Visits ──────────────────────────────────────────────────────────────────

/** Special visits count apart. */
const normal = ({ visits }: Figures) => visits.filter(({ special }) => !special)
/** Those that were recorded tell how long they took. */
const recorded = (figures: Figures) => normal(figures).filter(isRecorded)

/** Each visit by itself, or together with the same customer's others. */
const units = (visits: Visit[], dimension = 'visit') => [...groupBy(visits, ({ id, customerId }) => dimension === 'customer' ? customerId : id).values()]

/** A customer counts once, by their latest visit. Counted by visits, the special ones are part of the total. */
export function visitNumbers(figures: Figures, dimension = 'customer_num') {
  const byCustomer = dimension === 'customer_num'
  const counted = units(normal(figures), byCustomer ? 'customer' : 'visit').map(([latest]) => latest!)
  const inStage = (stage: Stage) => counted.filter(visit => stageCounted(visit) === stage).length
  const specialVisit = figures.visits.length - normal(figures).length
  return {
    totalVisit: byCustomer ? counted.length : figures.visits.length,
    firstVisit: inStage('first'),
    secondVisit: inStage('second'),
    manyVisit: inStage('third_more'),
    specialVisit,
  }
}

/** How long each visit took, or a customer's visits on average. */
export const minutesBy = (figures: Figures, dimension?: string) => units(recorded(figures), dimension).map(own => average(own.map(minutesOf)))
/** The upper end belongs to the next band; one without an end holds all that are longer. */
export const inBand = (minutes: number[], { start, end }: Band) => minutes.filter(value => value >= Number(start) && value < (Number(end) || Infinity)).length
export const averageMinutes = (figures: Figures, dimension?: string) => Math.round(average(minutesBy(figures, dimension))) || null

export function scoreOf(figures: Figures, dimension?: string): number | null {
  const scored = normal(figures).filter(visit => scoreOfVisit(visit) >= 0)
  return Math.round(average(units(scored, dimension).map(own => average(own.map(scoreOfVisit)))) * 10) / 10 || null
}

export const withLevel = ({ customers }: Figures, level: string, judge = 'review') => customers.filter(({ intent, aiIntent }) => (judge === 'ai' ? aiIntent : intent) === level).length
/** Without stages: those who have bought in any way. */
export const withDeal = ({ customers }: Figures, stages: number[] = [1, 2, 3]) => customers.filter(({ deal }) => stages.includes(deal)).length

/** The share of visits with a recording, and of assessment tables that were submitted. */
export const coverage = {
  audio(figures: Figures) {
    const visits = normal(figures)
    return visits.length ? percent(visits.filter(isRecorded).length, visits.length) : null
  },
  dizev(figures: Figures) {
    const tables = normal(figures).flatMap(assessmentOf)
    return tables.length ? percent(tables.filter(({ status }) => status === 1).length, tables.length) : null
  },
}

/** What customers said against buying, of one class or of all. */
export function passagesOf(figures: Figures, wanted?: string) {
  const passages = normal(figures).flatMap(visit => pointsOfVisit(visit, 'resistance').map(point => ({ ...point, customerId: visit.customerId })))
  return passages.filter(({ className }) => !wanted || className === wanted)
}

/** The classes by how many customers speak of them. */
export function resistanceOf(figures: Figures) {
  return [...groupBy(passagesOf(figures), ({ className }) => className)].map(([className, own]) => {
    const cusNumber = new Set(own.map(({ customerId }) => customerId)).size
    return { id: className, className, cusNumber, rate: percent(cusNumber, figures.customers.length) }
  }).sort((a, b) => b.cusNumber - a.cusNumber)
}

// ── People ──────────────────────────────────────────────────────────────────

/** Also those who have left: what they did counts on. */
const consultantsEver = (estateId: string) => people.filter(({ posts }) => posts.some(({ estates }) => estates.some(estate => estate.estateId === estateId && estate.role === 'consultant')))

function named(staff: typeof people, estateId: string, teamId = ''): Consultant[] {
  return staff.flatMap(({ id, name, avatar }) => {
    const team = teamOf({ userId: id, estateId })
    return !teamId || team?.id === teamId ? [{ userId: id, userName: name, avatar, teamName: team?.name ?? '' }] : []
  })
}
export const consultantsInTeam = (estateId: string, teamId?: string) => named(consultantsEver(estateId), estateId, teamId)
/** Whose work the user may compare: managers that of all, others their own. */
const isComparedBy = (me?: Me) => ({ userId }: Consultant) => !me || isManager(me) || userId === me.userId
export const managersIn = (estateId: string, me?: Me) => named(managersOf(estateId), estateId).filter(isComparedBy(me))
/** Those who work there now. */
export function consultantsNow(estateId: string, teamId?: string, me?: Me) {
  const here = staffIn(estateId)
  return named(consultantsEver(estateId).filter(person => here.includes(person)), estateId, teamId).filter(isComparedBy(me))
}

export type Ranked = Consultant & { value: number | null }

/** A measure for each consultant of the project, or of a team; none for those who received nobody. Whoever has left is there with what they did. */
export function perConsultant(estateId: string, figures: Figures, measure: (own: Figures) => number | null, { teamId = '', who = consultantOf, me }: { teamId?: string, who?: (visit: Visit) => string, me?: Me } = {}): Ranked[] {
  const own = figures.by(who)
  const staff = consultantsNow(estateId, '', me).map(({ userId }) => userId)
  return consultantsInTeam(estateId, teamId).filter(({ userId }) => staff.includes(userId) || own.has(userId)).map((person) => {
    const theirs = own.get(person.userId)
    return { ...person, value: theirs ? measure(theirs) : null }
  })
}

/** The best first, or the worst; whoever has no value comes last. */
export function rank<Row extends { value: number | null }>(rows: Row[], order = 'best'): Row[] {
  const sign = order === 'worst' ? 1 : -1
  return [...rows].sort((a, b) => Number(a.value === null) - Number(b.value === null) || sign * (a.value! - b.value!))
}

function usageSums(estateId: string, staff: string[], { startTime = '', endTime = '' }: FiguresQuery) {
  const [from, to] = [startTime.slice(0, 10), endTime.slice(0, 10)]
  const days = usageDays.filter(({ userId, day }) => staff.includes(userId) && day >= from && day <= to)
  const sum = (of: (day: UsageDay) => number) => days.reduce((total, day) => total + of(day), 0)
  return {
    usage: Math.round(sum(({ minutes }) => minutes) / days.length) || 0,
    review: Math.round(sum(({ reviewedMinutes }) => reviewedMinutes) / 6) / 10,
    learn: studiesIn({ tenantId: projectOf(estateId)!.tenantId, from: toTime(startTime), to: toTime(endTime) }).filter(({ userId }) => staff.includes(userId)).length,
    share: sum(({ shares }) => shares),
    cusComment: sum(({ customerComments }) => customerComments),
    audioComment: sum(({ recordingComments }) => recordingComments),
  }
}

/** How these people used the app. A figure that fell since the period before is negative. */
export function usageOf(estateId: string, people: Consultant[], query: FiguresQuery): UsageFigures {
  const staff = people.map(({ userId }) => userId)
  const [now, former] = [usageSums(estateId, staff, query), usageSums(estateId, staff, before(query))]
  for (const key of Object.keys(now) as (keyof UsageFigures)[])
    now[key] *= now[key] < former[key] ? -1 : 1
  return now
}

// ── Talk ────────────────────────────────────────────────────────────────────

/** How many of the talk points were told, of those that each recorded visit, or each customer, should have heard. */
export function executionOf(figures: Figures, points: { id: string, modelId: string }[], dimension?: string): number | null {
  const judged = normal(figures).filter(visit => isHeard(visit) && points.some(({ modelId }) => visit.modelIds.includes(modelId)))
  const shares = units(judged, dimension).map(own => shareTold(own.flatMap(hitsOfVisit), points.map(({ id }) => id)))
  return shares.length ? Math.round(average(shares) * 1000) / 10 : null
}

/** How often each point was told, the most first or the least. What nobody could have told has no place there. */
export function pointRates(figures: Figures, points: TalkPoint[], order?: string) {
  const told = points.map(point => ({ speechId: point.id, speechName: point.name, value: executionOf(figures, [point]) }))
  return rank(told, order).flatMap(({ value: rate, ...point }) => rate === null ? [] : [{ ...point, rate }])
}

/** Customers who came together share a recording, whose hits count once. */
export const hitsAmong = ({ visits }: Figures, category: number) => [...new Set(visits.flatMap(visit => hitsIn(visit, category)))]

/** The words by which talk points were told, of one dimension or of all. */
export function hotWordsOf(figures: Figures, speechIds?: string[]) {
  const words = hitsAmong(figures, SALES).filter(({ speechId }) => speechIds?.includes(speechId) ?? true).flatMap(({ matches, speechId }) => matches.map(ruleName => ({ speechId, ruleName })))
  return [...groupBy(words, ({ ruleName, speechId }) => `${speechId} ${ruleName}`).values()].map(same => ({ ...same[0]!, num: same.length })).sort((a, b) => b.num - a.num)
}

const verdicts: Record<string, number> = { effective: 1, invalid: 0, review: -1 }

/** Risks of one verdict, or all that count. */
export const riskHits = (figures: Figures, verdict = 'all') => hitsAmong(figures, RISKS).filter(hit => verdict === 'all' ? counts(hit) : hit.checkStatus === verdicts[verdict])

/** The risk points touched. */
export function risksOf(figures: Figures, verdict?: string) {
  return [...groupBy(riskHits(figures, verdict), ({ speechId }) => speechId)].map(([speechId, hits]) => ({ speechId, speechName: hits[0]!.speechName, num: hits.length })).sort((a, b) => b.num - a.num)
}
