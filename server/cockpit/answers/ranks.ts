import type { Me } from '../../account/sessions'
import type { Figures } from '../../analytics/figures'
import type { HitFact } from '../../models/models'
import type { CockpitQuery, QueryRow } from '../cockpit'
import { riskDimensionL, riskSpeechL, riskStatByTeam, riskStatByUser, riskStatDetail, serveStat, teamRank, userRank } from '@/api/cockpit'
import { averageMinutes, hitsAmong, minutesBy } from '../../analytics/measures'
import { dimensionsOf, modelsOf, RISKS, talkPointOf } from '../../models/modelOutline'
import { isChosen } from '../../models/pointChoice'
import { isValidHit } from '../../visits/visitFacts'
import { answerCockpit, cockpitFigures, ranked, staffRows, teamRows } from '../cockpit'

// ── Reception time ──────────────────────────────────────────────────────────

const hours = (minutes: number) => Math.round(minutes / 6) / 10

function timeOf(figures: Figures) {
  const average = averageMinutes(figures)
  return {
    serveTotal: hours(minutesBy(figures).reduce((sum, minutes) => sum + minutes, 0)),
    avgServeTotal: average && hours(average),
  }
}

const byTime = <Row>(rows: QueryRow<Row>[], me: Me) => ranked(rows, own => timeOf(cockpitFigures(own, me)), ({ serveTotal }) => serveTotal)

answerCockpit(serveStat, (query, me) => timeOf(cockpitFigures(query, me)))
answerCockpit(userRank, (query, me) => ({ user: byTime(staffRows(query, me), me) }))
answerCockpit(teamRank, (query, me) => ({ team: byTime(teamRows(query, me), me) }))

// ── Risks ───────────────────────────────────────────────────────────────────

const riskDimensions = ({ tenantId }: Me) => modelsOf(tenantId, RISKS).flatMap(({ id }) => dimensionsOf(id))

/** The risks of the chosen dimension or talk point, the newest first. */
function risksOf(query: CockpitQuery, me: Me): HitFact[] {
  const { dimensionId, speechId } = query
  return hitsAmong(cockpitFigures(query, me), RISKS).filter(hit => isChosen(talkPointOf(hit.speechId)!, { dimensionId, speechId }))
}

const countOf = (hits: HitFact[], verdict: number) => hits.filter(({ checkStatus }) => checkStatus === verdict).length

/** Leaves out rows without risks. Rows whose risks were all judged invalid are still listed. */
function byRisk<Row>(rows: QueryRow<Row>[], me: Me) {
  return ranked(rows.filter(({ rowQuery }) => risksOf(rowQuery, me).length), (rowQuery) => {
    const hits = risksOf(rowQuery, me)
    return { validRisk: countOf(hits, 1), review: countOf(hits, -1) }
  }, ({ validRisk, review }) => validRisk + review)
}

answerCockpit(riskDimensionL, (_, me) => riskDimensions(me).map(({ id, name }) => ({ dimensionId: id, dimensionName: name })))
answerCockpit(riskSpeechL, ({ dimensionId }, me) => {
  const { speechIds = [] } = riskDimensions(me).find(({ id }) => id === dimensionId) ?? {}
  return speechIds.map(speechId => ({ speechId, speechName: talkPointOf(speechId)!.name }))
})
answerCockpit(riskStatByUser, (query, me) => ({
  user: byRisk(staffRows(query, me), me),
  hitCount: risksOf(query, me).filter(isValidHit).length,
  speechName: talkPointOf(query.speechId ?? '')?.name ?? '',
}))
answerCockpit(riskStatByTeam, (query, me) => ({ team: byRisk(teamRows(query, me), me) }))
/** Risks without a verdict come first. */
answerCockpit(riskStatDetail, (query, me) => ({
  detail: risksOf(query, me)
    .sort((a, b) => Number(a.checkStatus >= 0) - Number(b.checkStatus >= 0))
    .map(({ hitId, speechId, speechName, text, checkStatus }) => ({ hitId, speechId, speechName, hitText: text, checkStatus })),
}))
