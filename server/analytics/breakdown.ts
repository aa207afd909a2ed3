import type { Visit } from '../visits/visits'
import type { Figures, FiguresQuery } from './figures'
import type { Series, SeriesQuery, Team } from '@/api/analyticsDetail'
import type { Day, DayRange } from '@/utils/day'
import { DAY, toTime } from '@/utils/date'
import { addDays, addMonths, monthOf, periodOfDays, toDay, weekOf, yearOf } from '@/utils/day'
import { teams } from '../account/organization'
import { customerOf } from '../customers/customers'
import { visits } from '../visits/visits'
import { consultantOf, figuresOf, teamOf } from './figures'
import { consultantsInTeam } from './measures'

/** Splits the figures of a project by team or by period. The counts of the teams add up to that of the project. */

const emptyFigures: Figures = { visits: [], customers: [], by: () => new Map() }

/** Which consultant a visit counts for: the one who received the customer, or the one who looks after the customer. */
export type Who = (visit: Visit) => string
export const ownerOf: Who = ({ customerId }) => customerOf(customerId)!.consultantId

export function ofTeam(figures: Figures, teamId?: string, who: Who = consultantOf): Figures {
  const teamIdOf = (visit: Visit) => teamOf({ userId: who(visit), estateId: visit.estateId })?.id
  return teamId ? figures.by(teamIdOf).get(teamId) ?? emptyFigures : figures
}

/** Teams without visits are included. */
export function perTeam<Measure extends object>(
  estateId: string,
  figures: Figures,
  measure: (own: Figures, team: Team) => Measure,
  who?: Who,
): (Team & Measure)[] {
  return teams.filter(team => team.estateId === estateId).map(({ id: teamId, name: teamName }) => {
    const team = { teamId, teamName, userIds: consultantsInTeam(estateId, teamId).map(({ userId }) => userId) }
    return { ...team, ...measure(ofTeam(figures, teamId, who), team) }
  })
}

// ── Periods ─────────────────────────────────────────────────────────────────

/** The period before or after this one. For days, it has the same number of days; "the whole time" has no neighbours. */
function neighbourPeriod(dateType: string, [first, last]: DayRange, by: 1 | -1): DayRange | undefined {
  const days = Math.round((toTime(last) - toTime(first)) / DAY) + 1
  const steps: Record<string, () => DayRange> = {
    day: () => [addDays(first, by * days), addDays(last, by * days)],
    week: () => weekOf(addDays(first, by * 7)),
    month: () => monthOf(addMonths(first, by)),
    year: () => yearOf(addMonths(first, by * 12)),
  }
  return steps[dateType]?.()
}

/** The day of a project's first visit. There is nothing to show before it. */
const firstVisitDay = (estateId: string): Day => toDay(visits.findLast(visit => visit.estateId === estateId)?.startTime)

/** A period that ends before it begins has endless neighbours: without this limit, a request for a huge page would never end. */
const MAX_PERIODS = 1000

type Asked = FiguresQuery & SeriesQuery & { dateType: string }

/** One page of a chart's periods. `left` gives the query's own period and those before it, `right` those after it. */
export function perPeriod<Measure extends object>(
  estateId: string,
  query: Asked,
  measure: (own: Figures, period: Asked) => Measure,
  who?: Who,
): Series<Measure> {
  const { dateType, direction, offset, size } = query
  const by = direction === 'right' ? 1 : -1
  const [begin, today] = [firstVisitDay(estateId), toDay()]
  const requestedPeriod: DayRange = [toDay(query.startTime!), toDay(query.endTime!)]
  const periods = by > 0 ? [] : [requestedPeriod]
  const isWithin = ([first, last]: DayRange) => by > 0 ? first <= today : last >= begin
  let next = neighbourPeriod(dateType, requestedPeriod, by)
  while (next && isWithin(next) && periods.length <= Math.min(offset + size, MAX_PERIODS)) {
    periods.push(next)
    next = neighbourPeriod(dateType, next, by)
  }
  const content = periods.slice(offset, offset + size).map((days) => {
    const period = periodOfDays(days)
    const periodQuery = { ...query, ...period }
    return { ...period, ...measure(ofTeam(figuresOf(estateId, periodQuery), query.teamId, who), periodQuery) }
  })
  return { hasMore: periods.length > offset + size, offset: offset + content.length, content: by > 0 ? content : content.reverse() }
}
