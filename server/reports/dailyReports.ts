import type { Visit } from '../visits/visits'
import type { Day } from '@/utils/day'
import { DAY } from '@/utils/date'
import { addDays, toDay } from '@/utils/day'
import { people } from '../account/people'
import { groupBy } from '../analytics/figures'
import { createRandom } from '../core/random'
import { isReceivedBy } from '../visits/visitAccess'
import { isRecorded, visits } from '../visits/visits'

/** The visits of one day in which a consultant received the customer or helped, the earliest first. */
export interface DailyReport { id: string, userId: string, estateId: string, day: Day, visits: Visit[] }

/** What the consultant has done with a report. `approved` contains the ids of visits. */
export const reportMarks = new Map<string, { read: boolean, approved: Set<string> }>()

export function marksOf(reportId: string) {
  const marks = reportMarks.get(reportId) ?? { read: false, approved: new Set<string>() }
  reportMarks.set(reportId, marks)
  return marks
}

/** The newest first. Each past day with visits has a report. */
export function dailyReportsOf(userId: string, estateId: string): DailyReport[] {
  const today = toDay()
  const consultantVisits = visits.filter(visit => visit.estateId === estateId && isReceivedBy(visit, userId))
  return [...groupBy(consultantVisits, ({ startTime }) => toDay(startTime))]
    .filter(([day]) => day < today)
    .map(([day, visits]) => ({
      id: [estateId, userId, day.replaceAll('-', '')].join('-'),
      userId,
      estateId,
      day,
      visits: visits.reverse(),
    }))
}

export function dailyReportOf(id: string): DailyReport | undefined {
  const [estateId = '', userId = ''] = id.split('-')
  return dailyReportsOf(userId, estateId).find(report => report.id === id)
}

// ── What is left to do ──────────────────────────────────────────────────────

/** A visit is unsettled until a recording is bound to it, or until it is marked as special. */
export const isUnsettled = (visit: Visit) => !visit.special && !isRecorded(visit)
export const unsettledIn = ({ visits }: Pick<DailyReport, 'visits'>) => visits.filter(isUnsettled)
export const unapprovedIn = ({ id, visits }: DailyReport) => visits.filter(visit => !reportMarks.get(id)?.approved.has(visit.id))
export const isDone = (report: DailyReport) => !unsettledIn(report).length && !unapprovedIn(report).length
/** What is left to do in all these reports together. */
export function countUnfinished(reports: DailyReport[]) {
  return {
    noDealVisitCount: reports.flatMap(unsettledIn).length,
    noDealCusCount: reports.flatMap(unapprovedIn).length,
  }
}

/** For how many days in a row, up to `day`, the consultant has left something undone. */
export function daysUndone(userId: string, estateId: string, day: Day): number {
  const byDay = new Map(dailyReportsOf(userId, estateId).map(report => [report.day, report]))
  let count = 0
  for (let at = day; byDay.has(at) && !isDone(byDay.get(at)!); at = addDays(at, -1))
    count++
  return count
}

// In the demo, most consultants have dealt with the reports that are some days old.
const { randomBool } = createRandom(20260523)
const recent = toDay(Date.now() - 2 * DAY)
for (const { id: userId, posts } of people) {
  for (const { estateId } of posts.flatMap(({ estates }) => estates)) {
    for (const { id, visits } of dailyReportsOf(userId, estateId).filter(({ day }) => day < recent)) {
      const careful = randomBool(0.8)
      reportMarks.set(id, { read: careful || randomBool(0.5), approved: new Set(visits.filter(() => careful).map(({ id }) => id)) })
    }
  }
}
