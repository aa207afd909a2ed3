import type { Me } from '../account/sessions'
import type { Figures, FiguresQuery } from '../analytics/figures'
import type { Received } from '../core/http'
import type { Recording } from '../recordings/recordings'
import type { Change, intentPageByCus, riskStatDetail, saleModelStatByUser, sceneStatByUser, speechRank, StaffRow, TeamRow } from '@/api/cockpit'
import type { Endpoint, Method } from '@/api/endpoint'
import { toTime } from '@/utils/date'
import { isManager } from '../account/people'
import { allConsultantsOf, teamsOf } from '../account/teams'
import { figuresOf } from '../analytics/figures'
import { growth, toPreviousPeriod } from '../analytics/measures'
import { answer, refuse } from '../core/http'
import { visitStatusOf } from '../customers/customerVisits'
import { visibleRecordings } from '../visits/visitAccess'
import { hitsOfVisit } from '../visits/visitFacts'

type Asked<Of extends Endpoint> = NonNullable<Of['types']>['in']
type Fields
  = & Asked<typeof riskStatDetail>
    & Asked<typeof saleModelStatByUser>
    & Asked<typeof sceneStatByUser>
    & Asked<typeof speechRank>
    & Asked<typeof intentPageByCus>
/**
 * What a request of the cockpit can name: a period, teams or people, talk points.
 * A list may also be a text with commas, because that is how GET requests send it.
 */
export type CockpitQuery = { [Name in keyof Fields]?: Fields[Name] | string } & {
  /** Only this consultant's visits count. */
  userId?: string
}

export const listOf = (value: unknown): string[] => [value ?? ''].flat().flatMap(text => String(text).split(',')).filter(Boolean)

/** Answers an endpoint of the cockpit, but only for managers of the project. */
export function answerCockpit<In, Out, M extends Method>(
  endpoint: Endpoint<In, Out, M>,
  run: (query: Received<In, M>, me: Me) => NoInfer<Out>,
): void {
  answer(endpoint, (query, me) => isManager(me) ? run(query, me) : refuse('没有权限'))
}

/** Whether a user belongs to the people and teams that the request names. If it names none, all users do. */
function createStaffFilter({ teamIds, targetTeamIds, targetUserIds, userId }: CockpitQuery, { estateId }: Me): (userId: string) => boolean {
  const membersOf = (ids: string[]) => {
    const teams = teamsOf(estateId).filter(({ teamId }) => ids.includes(teamId))
    return teams.flatMap(({ userInfoList }) => userInfoList).map(({ userId }) => userId)
  }
  const groups = [teamIds, targetTeamIds].map(listOf).filter(({ length }) => length).map(membersOf)
  const people = [targetUserIds, userId].map(listOf).filter(({ length }) => length)
  return id => [...groups, ...people].every(ids => ids.includes(id))
}

/** `cusStatus`: 31 for a first visit, up to 35 for a fifth or later one. `speechId`: only visits that touched this talk point count. */
function scopeOf(query: CockpitQuery, me: Me): FiguresQuery {
  const { startTime, endTime, cusStatus, speechId } = query
  const isSelected = createStaffFilter(query, me)
  return {
    startTime,
    endTime,
    isCounted: visit => isSelected(visit.userId)
      && (!cusStatus || visitStatusOf(visit.order) === Number(cusStatus) - 30)
      && (!speechId || hitsOfVisit(visit).some(hit => hit.speechId === speechId)),
  }
}

/** The visits and customers that a request is about. The functions in `analytics/measures.ts` count them. */
export const cockpitFigures = (query: CockpitQuery, me: Me): Figures => figuresOf(me.estateId, scopeOf(query, me))

/** Each recording counts for the person who made it. */
export function cockpitRecordings(query: CockpitQuery, me: Me): Recording[] {
  const isSelected = createStaffFilter(query, me)
  const [from, to] = [query.startTime ? toTime(query.startTime) : 0, query.endTime ? toTime(query.endTime) : Infinity]
  return visibleRecordings(me).filter(({ userId, startTime }) => isSelected(userId) && startTime >= from && startTime <= to)
}

/** A count, the same count for the period before, and the change between them. */
export function changeOf(query: CockpitQuery, count: (query: CockpitQuery) => number): Change {
  const [current, period] = [count(query), count(toPreviousPeriod(query))]
  return { current, period, ringRate: growth(current, period) }
}

// ── Rows, each with the query that counts only what belongs to the row ──────

export interface QueryRow<Row> { row: Row, rowQuery: CockpitQuery }

/** Consultants who have left are listed only if they have visits that the query counts. */
export function staffRows(query: CockpitQuery, me: Me): QueryRow<StaffRow>[] {
  const isSelected = createStaffFilter(query, me)
  return allConsultantsOf(me.estateId)
    .filter(({ userId }) => isSelected(userId))
    .map(({ userId, userName, avatarFileId: avatar, onTheJob }) => ({
      row: { userId, userName, avatar, onTheJob: Number(onTheJob) },
      rowQuery: { ...query, userId },
    }))
    .filter(({ row, rowQuery }) => row.onTheJob || cockpitFigures(rowQuery, me).visits.length)
}

export function teamRows(query: CockpitQuery, { estateId }: Me): QueryRow<TeamRow>[] {
  const teamIds = listOf(query.teamIds)
  return teamsOf(estateId)
    .filter(({ teamId }) => !teamIds.length || teamIds.includes(teamId))
    .map(({ teamId, teamName, teamAvatarId: logo }) => ({
      row: { teamId, teamName, logo },
      rowQuery: { ...query, targetTeamIds: [teamId] },
    }))
}

/** Adds the measured values to each row. The row with the highest `weight` comes first. */
export function ranked<Row, Measured>(
  rows: QueryRow<Row>[],
  measure: (own: CockpitQuery) => Measured,
  weight: (measured: Measured) => number,
): (Row & Measured)[] {
  return rows.map(({ row, rowQuery }) => ({ ...row, ...measure(rowQuery) })).sort((a, b) => weight(b) - weight(a))
}
