import type { Me } from '../../account/sessions'
import type { BoardQuery } from '../board'
import { essayContributeStat, essayContributeStatByTeam, essayContributeStatByUser, essayContributeStatDetail, essayLearnStat, essayLearnStatByTeam, essayLearnStatByUser } from '@/api/board'
import { toTime } from '@/utils/date'
import { groupBy } from '../../analytics/figures'
import { percent } from '../../analytics/measures'
import { pointsIn } from '../../models/modelOutline'
import { contributionsIn, isTaken, lessonsIn, pathOf, studiesIn } from '../../scripts/essays'
import { answerBoard, ranked, staffRows, teamRows } from '../board'

/** The essays that are asked about: of a time, and of some talk points or all. */
function essaysAsked({ startTime, endTime, modelCategory, modelId, dimensionId, speechId }: BoardQuery, { tenantId }: Me) {
  const points = pointsIn(tenantId, Number(modelCategory))
  const isAsked = (id: string, asked?: string) => !asked || id === asked
  return {
    tenantId,
    from: toTime(startTime!),
    to: toTime(endTime!),
    speechIds: points.filter(point => isAsked(point.modelId, modelId) && isAsked(point.dimensionId, dimensionId) && isAsked(point.id, speechId)).map(({ id }) => id),
  }
}

const staffIds = (query: BoardQuery, me: Me) => staffRows(query, me).map(({ row }) => row.userId)

// ── Who wrote some ──────────────────────────────────────────────────────────

function writtenBy(query: BoardQuery, me: Me) {
  const staff = staffIds(query, me)
  return contributionsIn(essaysAsked(query, me)).filter(({ authorId }) => staff.includes(authorId))
}

function contributionOf(query: BoardQuery, me: Me) {
  const written = writtenBy(query, me)
  return { contributeCount: written.length, acceptCount: written.filter(isTaken).length, speechCount: new Set(written.map(({ speechId }) => speechId)).size }
}

answerBoard(essayContributeStat, (query, me) => {
  const { contributeCount, acceptCount } = contributionOf(query, me)
  return { contributeTotal: contributeCount, acceptTotal: acceptCount }
})
/** Who wrote nothing is not listed. */
answerBoard(essayContributeStatByUser, (query, me) => ({ detail: ranked(staffRows(query, me), own => contributionOf(own, me), ({ contributeCount }) => contributeCount).filter(({ contributeCount }) => contributeCount) }))
answerBoard(essayContributeStatByTeam, (query, me) => ({ detail: ranked(teamRows(query, me), own => contributionOf(own, me), ({ contributeCount }) => contributeCount) }))
answerBoard(essayContributeStatDetail, (query, me) => ({
  detail: [...groupBy(writtenBy(query, me), ({ speechId }) => speechId)].map(([speechId, own]) => ({ ...pathOf(speechId), contributeTotal: own.length, acceptTotal: own.filter(isTaken).length })),
}))

// ── Who studied them ────────────────────────────────────────────────────────

/** Each of the people could study each essay. */
function studyOf(query: BoardQuery, me: Me) {
  const asked = essaysAsked(query, me)
  const staff = staffIds(query, me)
  const studies = studiesIn(asked).filter(({ userId }) => staff.includes(userId))
  const learned = new Set(studies.map(({ userId, essayId }) => `${userId} ${essayId}`)).size
  const all = lessonsIn(asked).length * staff.length
  return { learnCount: studies.length, learnedEssayCount: learned, unLearnEssayCount: all - learned, completeRate: percent(learned, all) }
}

answerBoard(essayLearnStat, (query, me) => {
  const { learnCount, completeRate } = studyOf(query, me)
  return { learnTotal: learnCount, completeRate }
})
answerBoard(essayLearnStatByUser, (query, me) => ({ detail: ranked(staffRows(query, me), own => studyOf(own, me), ({ learnCount }) => learnCount) }))
answerBoard(essayLearnStatByTeam, (query, me) => ({ detail: ranked(teamRows(query, me), own => studyOf(own, me), ({ learnCount }) => learnCount) }))
