import type { Me } from '../../account/sessions'
import type { CockpitQuery } from '../cockpit'
import { boardTeam, boardUser } from '@/api/cockpit'
import { percent } from '../../analytics/measures'
import { isAbnormal } from '../../recordings/recordings'
import { visitsWithRecording } from '../../visits/visitAccess'
import { isCounted } from '../../visits/visitFacts'
import { answerCockpit, changeOf, cockpitFigures, cockpitRecordings, staffRows, teamRows } from '../cockpit'

type Count = (query: CockpitQuery, me: Me) => number

const visitsOf = (type: unknown): Count => (query, me) => cockpitFigures(query, me).visits.filter(visit => isCounted(visit, type)).length
const recordings: Count = (query, me) => cockpitRecordings(query, me).length
const abnormal: Count = (query, me) => cockpitRecordings(query, me).filter(isAbnormal).length
const bound: Count = (query, me) => cockpitRecordings(query, me).filter(({ id }) => visitsWithRecording(id).length).length
const shareOf = (part: Count): Count => (query, me) => percent(part(query, me), recordings(query, me))

/** The figures that count something other than visits, by their type. */
const counts: Record<string, Count> = {
  6: (query, me) => cockpitFigures(query, me).customers.length,
  9: recordings,
  10: abnormal,
}
/** For these types, the page shows another figure beside the count instead of its change. */
const besideTeams: Record<string, Count> = { 8: visitsOf(11) }
const besidePeople: Record<string, Count> = { ...besideTeams, 9: shareOf(bound), 10: shareOf(abnormal) }

function totalOf(type = '', query: CockpitQuery, me: Me, beside: Record<string, Count>) {
  const { current, ringRate } = changeOf(query, periodQuery => (counts[type] ?? visitsOf(type))(periodQuery, me))
  return { statisticData: current, ringRate: beside[type]?.(query, me) ?? ringRate }
}

answerCockpit(boardTeam, (query, me) => teamRows(query, me).map(({ row: { teamId, teamName }, rowQuery }) => ({
  teamId,
  teamName,
  ...totalOf(query.type, rowQuery, me, besideTeams),
})))

answerCockpit(boardUser, ({ teamId, ...query }, me) => ({
  teamId,
  userdataList: staffRows({ ...query, targetTeamIds: teamId }, me)
    .map(({ row: { userId, userName, onTheJob }, rowQuery }) => ({
      userId,
      userName,
      onTheJob,
      ...totalOf(query.type, rowQuery, me, besidePeople),
    }))
    .sort((a, b) => b.statisticData - a.statisticData),
}))
