import type { Me } from '../../account/sessions'
import type { BoardQuery } from '../board'
import { boardTeam, boardUser } from '@/api/board'
import { percent } from '../../analytics/measures'
import { isOdd } from '../../recordings/recordings'
import { visitsWith } from '../../visits/sight'
import { isCounted } from '../../visits/visitFacts'
import { answerBoard, boardFigures, boardRecordings, changeOf, staffRows, teamRows } from '../board'

type Count = (query: BoardQuery, me: Me) => number

const visitsOf = (type: unknown): Count => (query, me) => boardFigures(query, me).visits.filter(visit => isCounted(visit, type)).length
const recordings: Count = (query, me) => boardRecordings(query, me).length
const odd: Count = (query, me) => boardRecordings(query, me).filter(isOdd).length
const bound: Count = (query, me) => boardRecordings(query, me).filter(({ id }) => visitsWith(id).length).length
const shareOf = (part: Count): Count => (query, me) => percent(part(query, me), recordings(query, me))

/** What doesn't count visits, by the kind of figure. */
const counts: Record<string, Count> = {
  6: (query, me) => boardFigures(query, me).customers.length,
  9: recordings,
  10: odd,
}
/** What stands beside the count in place of its change. */
const besideTeams: Record<string, Count> = { 8: visitsOf(11) }
const besidePeople: Record<string, Count> = { ...besideTeams, 9: shareOf(bound), 10: shareOf(odd) }

function totalOf(type = '', query: BoardQuery, me: Me, beside: Record<string, Count>) {
  const { current, ringRate } = changeOf(query, asked => (counts[type] ?? visitsOf(type))(asked, me))
  return { statisticData: current, ringRate: beside[type]?.(query, me) ?? ringRate }
}

answerBoard(boardTeam, (query, me) => teamRows(query, me).map(({ row: { teamId, teamName }, own }) => ({
  teamId,
  teamName,
  ...totalOf(query.type, own, me, besideTeams),
})))

answerBoard(boardUser, ({ teamId, ...query }, me) => ({
  teamId,
  userdataList: staffRows({ ...query, targetTeamIds: teamId }, me)
    .map(({ row: { userId, userName, onTheJob }, own }) => ({ userId, userName, onTheJob, ...totalOf(query.type, own, me, besidePeople) }))
    .sort((a, b) => b.statisticData - a.statisticData),
}))
