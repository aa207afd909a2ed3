import type { Me } from '../account/sessions'
import type { Customer } from '../customers/customers'
import type { HitFact, TalkPoint } from '../models/models'
import type { Visit } from '../visits/visits'
import type { Figures, FiguresQuery, Stage } from './figures'
import type { UsageDay } from './usage'
import type { Band, Person as Consultant, UsageFigures } from '@/api/analytics'
import { toTime } from '@/utils/date'
import { addDays, addMonths, monthOf, periodOfDays, toDay } from '@/utils/day'
import { projectOf } from '../account/organization'
import { isManager, managersOf, personOf } from '../account/people'
import { allConsultantsOf } from '../account/teams'
import { assessmentOf } from '../assessment/assessments'
import { formatTimestamp } from '../core/texts'
import { pointsOfVisit } from '../customers/focusPoints'
import { scoreOfVisit } from '../customers/serviceScores'
import { RISKS, SALES } from '../models/models'
import { studiesIn } from '../scripts/essays'
import { hasTranscript, hitsIn, hitsOfVisit, isValidHit, mentionedShare } from '../visits/visitFacts'
import { isRecorded, minutesOf } from '../visits/visits'
import { consultantOf, groupBy, stageOf, teamOf } from './figures'
import { usageUntilNow } from './usage'

/** Typical values in the industry, for comparison. */
export const BENCHMARKS = { minutes: 45, execution: 72 }

export const percent = (part: number, whole: number) => whole ? Math.round(part / whole * 1000) / 10 : 0
/** The change from an earlier value, in percent. */
export const growth = (now: number, former: number) => percent(now - former, former)
export const average = (values: number[]) => values.reduce((sum, value) => sum + value, 0) / values.length

/** For a week or a month, the same days of the one before. Otherwise, the period of the same length just before this one. */
export function toPreviousPeriod<Query extends FiguresQuery>(query: Query): Query {
  const [first, last] = [toDay(query.startTime!), toDay(query.endTime!)]
  const [from, to] = [toTime(query.startTime!), toTime(query.endTime!)]
  if (query.dateType === 'week')
    return { ...query, ...periodOfDays([addDays(first, -7), addDays(last, -7)]) }
  if (query.dateType === 'month' && first === monthOf(last)[0]) {
    const end = last === monthOf(last)[1] ? addDays(first, -1) : addMonths(last, -1)
    return { ...query, ...periodOfDays([monthOf(end)[0], end]) }
  }
  const end = from - 1000
  return { ...query, startTime: formatTimestamp(end - (to - from)), endTime: formatTimestamp(end) }
}

/** The analysis runs once a day, at `time`. */
export function lastAnalysisTime(time: string): string {
  const today = `${toDay()} ${time}`
  return toTime(`${today}:00`) > Date.now() ? `${addDays(toDay(), -1)} ${time}` : today
}

// ── Visits ──────────────────────────────────────────────────────────────────

/** Special visits are counted separately. */
const normalVisits = ({ visits }: Figures) => visits.filter(({ special }) => !special)
/** Only recorded visits have a known duration. */
const recordedVisits = (figures: Figures) => normalVisits(figures).filter(isRecorded)

/** Groups the visits by customer if `dimension` is 'customer'. Otherwise, each visit is a group of its own. */
function units(visits: Visit[], dimension = 'visit'): Visit[][] {
  const keyOf = ({ id, customerId }: Visit) => dimension === 'customer' ? customerId : id
  return [...groupBy(visits, keyOf).values()]
}
/** The value of each visit, or the average of each customer's visits. */
function perUnit(visits: Visit[], dimension: string | undefined, measure: (visit: Visit) => number): number[] {
  return units(visits, dimension).map(own => average(own.map(measure)))
}

/** By customers, each customer counts once, at the stage of the latest visit. By visits, the total includes special visits. */
export function visitNumbers(figures: Figures, dimension = 'customer_num') {
  const byCustomer = dimension === 'customer_num'
  const counted = units(normalVisits(figures), byCustomer ? 'customer' : 'visit').map(([latest]) => latest!)
  const inStage = (stage: Stage) => counted.filter(visit => stageOf(visit) === stage).length
  const specialVisit = figures.visits.length - normalVisits(figures).length
  return {
    totalVisit: byCustomer ? counted.length : figures.visits.length,
    firstVisit: inStage('first'),
    secondVisit: inStage('second'),
    manyVisit: inStage('third_more'),
    specialVisit,
  }
}

export const minutesBy = (figures: Figures, dimension?: string) => perUnit(recordedVisits(figures), dimension, minutesOf)
/** How many of the durations are in a band. A band includes its start but not its end; a band without an end has no limit. */
export function countInBand(minutes: number[], { start, end }: Band): number {
  const [from, to] = [Number(start), Number(end) || Infinity]
  return minutes.filter(value => value >= from && value < to).length
}
export const averageMinutes = (figures: Figures, dimension?: string) => Math.round(average(minutesBy(figures, dimension))) || null

export function scoreOf(figures: Figures, dimension?: string): number | null {
  const scored = normalVisits(figures).filter(visit => scoreOfVisit(visit) >= 0)
  return Math.round(average(perUnit(scored, dimension, scoreOfVisit)) * 10) / 10 || null
}

export function countWithLevel({ customers }: Figures, level: string, judge = 'review'): number {
  const levelOf = ({ intent, aiIntent }: Customer) => judge === 'ai' ? aiIntent : intent
  return customers.filter(customer => levelOf(customer) === level).length
}
/** Without `stages`, counts the customers at any stage of a deal. */
export function countWithDeal({ customers }: Figures, stages: number[] = [1, 2, 3]): number {
  return customers.filter(({ deal }) => stages.includes(deal)).length
}

/** The share of visits with a recording, and of assessment tables that were submitted. */
export const coverage = {
  audio(figures: Figures) {
    const visits = normalVisits(figures)
    return visits.length ? percent(visits.filter(isRecorded).length, visits.length) : null
  },
  dizev(figures: Figures) {
    const tables = normalVisits(figures).flatMap(assessmentOf)
    return tables.length ? percent(tables.filter(({ status }) => status === 1).length, tables.length) : null
  },
}

const resistanceIn = (visit: Visit) => pointsOfVisit(visit, 'resistance').map(point => ({ ...point, customerId: visit.customerId }))

/** What customers said against buying. With `wanted`, only objections of this class. */
export function passagesOf(figures: Figures, wanted?: string) {
  return normalVisits(figures).flatMap(resistanceIn).filter(({ className }) => !wanted || className === wanted)
}

/** The classes of objections, with the number of customers who raised each. The most frequent class comes first. */
export function resistanceOf(figures: Figures) {
  const classes = [...groupBy(passagesOf(figures), ({ className }) => className)].map(([className, passages]) => {
    const cusNumber = new Set(passages.map(({ customerId }) => customerId)).size
    return { id: className, className, cusNumber, rate: percent(cusNumber, figures.customers.length) }
  })
  return classes.sort((a, b) => b.cusNumber - a.cusNumber)
}

// ── People ──────────────────────────────────────────────────────────────────

/** These people with their teams; with `teamId`, only those of that team. */
function withTeam(userIds: string[], estateId: string, teamId = ''): Consultant[] {
  return userIds.flatMap((userId) => {
    const { name, avatar } = personOf(userId)!
    const team = teamOf({ userId, estateId })
    return !teamId || team?.id === teamId ? [{ userId, userName: name, avatar, teamName: team?.name ?? '' }] : []
  })
}
const idsOf = (people: { userId: string }[]) => people.map(({ userId }) => userId)

/** Includes consultants who have left, because their visits still count. */
export const consultantsInTeam = (estateId: string, teamId?: string) => withTeam(idsOf(allConsultantsOf(estateId)), estateId, teamId)
/** A manager may compare everybody's work; other users see only their own. */
const isComparedBy = (me?: Me) => ({ userId }: Consultant) => !me || isManager(me) || userId === me.userId
export function managersIn(estateId: string, me?: Me): Consultant[] {
  return withTeam(managersOf(estateId).map(({ id }) => id), estateId).filter(isComparedBy(me))
}
export function consultantsNow(estateId: string, teamId?: string, me?: Me): Consultant[] {
  const employed = allConsultantsOf(estateId).filter(({ onTheJob }) => onTheJob)
  return withTeam(idsOf(employed), estateId, teamId).filter(isComparedBy(me))
}

export type Measure = (figures: Figures) => number | null
export type Ranked = Consultant & { value: number | null }

/** Which team is compared, which consultant a visit counts for, and the user who asks. */
interface Comparing { teamId?: string, who?: (visit: Visit) => string, me?: Me }

/**
 * The measure for each consultant of the project or team; null for those without visits.
 * Consultants who have left are listed only if they have visits here.
 */
export function perConsultant(estateId: string, figures: Figures, measure: Measure, comparing: Comparing = {}): Ranked[] {
  const { teamId, who = consultantOf, me } = comparing
  const received = figures.by(who)
  const staff = idsOf(consultantsNow(estateId, '', me))
  const compared = consultantsInTeam(estateId, teamId).filter(({ userId }) => staff.includes(userId) || received.has(userId))
  return compared.map((person) => {
    const figures = received.get(person.userId)
    return { ...person, value: figures ? measure(figures) : null }
  })
}

/** The difference between the best and the worst consultant, relative to the average. */
export function spread(estateId: string, figures: Figures, measure: Measure): number {
  const values = perConsultant(estateId, figures, measure).flatMap(({ value }) => value ?? [])
  const distance = Math.max(...values) - Math.min(...values)
  return values.length ? Math.round(distance / average(values) * 10) / 10 || 0 : 0
}

/** Sorts the best first, or the worst first. Rows without a value come last. */
export function rank<Row extends { value: number | null }>(rows: Row[], order = 'best'): Row[] {
  const sign = order === 'worst' ? 1 : -1
  return [...rows].sort((a, b) => Number(a.value === null) - Number(b.value === null) || sign * (a.value! - b.value!))
}

type Rated<Row> = Omit<Row, 'value'> & { rate: number | null }
/** Most answers call the value `rate`. */
export const asRate = <Row extends { value: number | null }>({ value: rate, ...row }: Row): Rated<Row> => ({ ...row, rate })
/** Like `asRate`, but leaves out rows without a value. */
export function measured<Row extends { value: number | null }>(rows: Row[]) {
  return rows.flatMap(({ value: rate, ...row }) => rate === null ? [] : [{ ...row, rate }])
}

function usageSums(estateId: string, staff: string[], { startTime = '', endTime = '' }: FiguresQuery) {
  const [first, last] = [startTime.slice(0, 10), endTime.slice(0, 10)]
  const days = usageUntilNow().filter(({ userId, day }) => staff.includes(userId) && day >= first && day <= last)
  const sum = (of: (day: UsageDay) => number) => days.reduce((total, day) => total + of(day), 0)
  const studies = studiesIn({ tenantId: projectOf(estateId)?.tenantId ?? '', from: toTime(startTime), to: toTime(endTime) })
  return {
    usage: Math.round(sum(({ minutes }) => minutes) / days.length) || 0,
    review: Math.round(sum(({ reviewedMinutes }) => reviewedMinutes) / 6) / 10,
    learn: studies.filter(({ userId }) => staff.includes(userId)).length,
    share: sum(({ shares }) => shares),
    cusComment: sum(({ customerComments }) => customerComments),
    audioComment: sum(({ recordingComments }) => recordingComments),
  }
}

/** How these people used the app. A figure that fell since the period before is negative. */
export function usageOf(estateId: string, people: Consultant[], query: FiguresQuery): UsageFigures {
  const staff = idsOf(people)
  const [now, former] = [usageSums(estateId, staff, query), usageSums(estateId, staff, toPreviousPeriod(query))]
  for (const key of Object.keys(now) as (keyof UsageFigures)[])
    now[key] *= now[key] < former[key] ? -1 : 1
  return now
}

// ── Talk ────────────────────────────────────────────────────────────────────

/** The share of these talk points that were told, in percent: the average of the recorded visits, or of the customers. */
export function executionOf(figures: Figures, points: { id: string, modelId: string }[], dimension?: string): number | null {
  const speechIds = points.map(({ id }) => id)
  const isJudged = ({ modelIds }: Visit) => points.some(({ modelId }) => modelIds.includes(modelId))
  const judged = normalVisits(figures).filter(visit => hasTranscript(visit) && isJudged(visit))
  const shares = units(judged, dimension).map(own => mentionedShare(own.flatMap(hitsOfVisit), speechIds))
  return shares.length ? Math.round(average(shares) * 1000) / 10 : null
}

/** How often each talk point was told, sorted by `order`. Points that couldn't have been told in any of the visits are left out. */
export function pointRates(figures: Figures, points: TalkPoint[], order?: string) {
  const told = points.map(point => ({ speechId: point.id, speechName: point.name, value: executionOf(figures, [point]) }))
  return measured(rank(told, order))
}

/** How often each item occurs, the most frequent first. */
export function countEach<Item extends object>(items: Item[], keyOf: (item: Item) => string): (Item & { num: number })[] {
  const groups = [...groupBy(items, keyOf).values()]
  return groups.map(same => ({ ...same[0]!, num: same.length })).sort((a, b) => b.num - a.num)
}

/** Customers who came together share a recording, whose hits count once. */
export const hitsAmong = ({ visits }: Figures, category: number) => [...new Set(visits.flatMap(visit => hitsIn(visit, category)))]

/** The words that consultants used for the talk points `speechIds`, or for all. */
export function hotWordsOf(figures: Figures, speechIds?: string[]) {
  const hits = hitsAmong(figures, SALES).filter(({ speechId }) => speechIds?.includes(speechId) ?? true)
  const words = hits.flatMap(({ matches, speechId }) => matches.map(ruleName => ({ speechId, ruleName })))
  return countEach(words, ({ speechId, ruleName }) => `${speechId} ${ruleName}`)
}

const verdicts: Record<string, number> = { effective: 1, invalid: 0, review: -1 }

/** Risks with this verdict. 'all' means all risks that were not judged invalid. */
export function riskHits(figures: Figures, verdict = 'all'): HitFact[] {
  const isMeant = (hit: HitFact) => verdict === 'all' ? isValidHit(hit) : hit.checkStatus === verdicts[verdict]
  return hitsAmong(figures, RISKS).filter(isMeant)
}

/** How often each risk occurred. */
export function risksOf(figures: Figures, verdict?: string) {
  const touched = riskHits(figures, verdict).map(({ speechId, speechName }) => ({ speechId, speechName }))
  return countEach(touched, ({ speechId }) => speechId)
}
