import type { Me } from '../../account/sessions'
import type { CockpitQuery, QueryRow } from '../cockpit'
import { essayContributeStat, essayContributeStatByTeam, essayContributeStatByUser, essayContributeStatDetail, essayLearnStat, essayLearnStatByTeam, essayLearnStatByUser } from '@/api/cockpit'
import { toTime } from '@/utils/date'
import { groupBy } from '../../analytics/figures'
import { percent } from '../../analytics/measures'
import { pointsIn } from '../../models/modelOutline'
import { isChosen } from '../../models/pointChoice'
import { contributionsIn, isAccepted, lessonsIn, pathOf, studiesIn } from '../../scripts/essays'
import { answerCockpit, ranked, staffRows, teamRows } from '../cockpit'

/** The essays that the request is about: from its period, and for its talk points. */
function essayScopeOf(query: CockpitQuery, { tenantId }: Me) {
  const points = pointsIn(tenantId, Number(query.modelCategory)).filter(point => isChosen(point, query))
  return { tenantId, from: toTime(query.startTime!), to: toTime(query.endTime!), speechIds: points.map(({ id }) => id) }
}

const staffIds = (query: CockpitQuery, me: Me) => staffRows(query, me).map(({ row }) => row.userId)

// ── Who wrote essays ────────────────────────────────────────────────────────

function writtenBy(query: CockpitQuery, me: Me) {
  const staff = staffIds(query, me)
  return contributionsIn(essayScopeOf(query, me)).filter(({ authorId }) => staff.includes(authorId))
}

function contributionOf(query: CockpitQuery, me: Me) {
  const written = writtenBy(query, me)
  const speechIds = new Set(written.map(({ speechId }) => speechId))
  return { contributeCount: written.length, acceptCount: written.filter(isAccepted).length, speechCount: speechIds.size }
}
function byContribution<Row>(rows: QueryRow<Row>[], me: Me) {
  return ranked(rows, own => contributionOf(own, me), ({ contributeCount }) => contributeCount)
}

answerCockpit(essayContributeStat, (query, me) => {
  const { contributeCount, acceptCount } = contributionOf(query, me)
  return { contributeTotal: contributeCount, acceptTotal: acceptCount }
})
/** Leaves out consultants who wrote no essay. */
answerCockpit(essayContributeStatByUser, (query, me) => ({
  detail: byContribution(staffRows(query, me), me).filter(({ contributeCount }) => contributeCount),
}))
answerCockpit(essayContributeStatByTeam, (query, me) => ({ detail: byContribution(teamRows(query, me), me) }))
answerCockpit(essayContributeStatDetail, (query, me) => {
  const bySpeech = [...groupBy(writtenBy(query, me), ({ speechId }) => speechId)]
  return {
    detail: bySpeech.map(([speechId, essays]) => ({
      ...pathOf(speechId),
      contributeTotal: essays.length,
      acceptTotal: essays.filter(isAccepted).length,
    })),
  }
})

// ── Who studied essays ──────────────────────────────────────────────────────

/** `completeRate` is 100 when every consultant has studied every essay. */
function studyOf(query: CockpitQuery, me: Me) {
  const scope = essayScopeOf(query, me)
  const staff = staffIds(query, me)
  const studies = studiesIn(scope).filter(({ userId }) => staff.includes(userId))
  const learned = new Set(studies.map(({ userId, essayId }) => `${userId} ${essayId}`)).size
  const all = lessonsIn(scope).length * staff.length
  return { learnCount: studies.length, learnedEssayCount: learned, unLearnEssayCount: all - learned, completeRate: percent(learned, all) }
}
const byStudy = <Row>(rows: QueryRow<Row>[], me: Me) => ranked(rows, own => studyOf(own, me), ({ learnCount }) => learnCount)

answerCockpit(essayLearnStat, (query, me) => {
  const { learnCount, completeRate } = studyOf(query, me)
  return { learnTotal: learnCount, completeRate }
})
answerCockpit(essayLearnStatByUser, (query, me) => ({ detail: byStudy(staffRows(query, me), me) }))
answerCockpit(essayLearnStatByTeam, (query, me) => ({ detail: byStudy(teamRows(query, me), me) }))
