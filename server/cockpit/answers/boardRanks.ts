import type { Me } from '../../account/sessions'
import type { Figures } from '../../analytics/figures'
import type { HitFact } from '../../models/models'
import type { Asking, BoardQuery } from '../board'
import { riskDimensionL, riskSpeechL, riskStatByTeam, riskStatByUser, riskStatDetail, serveStat, teamRank, userRank } from '@/api/board'
import { averageMinutes, hitsAmong, minutesBy } from '../../analytics/measures'
import { dimensionsOf, modelsOf, RISKS, talkPointOf } from '../../models/modelOutline'
import { isChosen } from '../../models/pointChoice'
import { counts } from '../../visits/visitFacts'
import { answerBoard, boardFigures, ranked, staffRows, teamRows } from '../board'

// ── Reception time ──────────────────────────────────────────────────────────

const hours = (minutes: number) => Math.round(minutes / 6) / 10

function timeOf(figures: Figures) {
  const average = averageMinutes(figures)
  return {
    serveTotal: hours(minutesBy(figures).reduce((sum, minutes) => sum + minutes, 0)),
    avgServeTotal: average && hours(average),
  }
}

const byTime = <Row>(rows: Asking<Row>[], me: Me) => ranked(rows, own => timeOf(boardFigures(own, me)), ({ serveTotal }) => serveTotal)

answerBoard(serveStat, (query, me) => timeOf(boardFigures(query, me)))
answerBoard(userRank, (query, me) => ({ user: byTime(staffRows(query, me), me) }))
answerBoard(teamRank, (query, me) => ({ team: byTime(teamRows(query, me), me) }))

// ── Risks ───────────────────────────────────────────────────────────────────

const riskDimensions = ({ tenantId }: Me) => modelsOf(tenantId, RISKS).flatMap(({ id }) => dimensionsOf(id))

/** Those of the chosen dimension or talk point, the newest first. */
function risksOf(query: BoardQuery, me: Me): HitFact[] {
  const { dimensionId, speechId } = query
  return hitsAmong(boardFigures(query, me), RISKS).filter(hit => isChosen(talkPointOf(hit.speechId)!, { dimensionId, speechId }))
}

const countOf = (hits: HitFact[], verdict: number) => hits.filter(({ checkStatus }) => checkStatus === verdict).length

/** Who never touched a risk is not listed; who did stays, also when all of it was judged invalid. */
function byRisk<Row>(rows: Asking<Row>[], me: Me) {
  return ranked(rows.filter(({ own }) => risksOf(own, me).length), (own) => {
    const hits = risksOf(own, me)
    return { validRisk: countOf(hits, 1), review: countOf(hits, -1) }
  }, ({ validRisk, review }) => validRisk + review)
}

answerBoard(riskDimensionL, (_, me) => riskDimensions(me).map(({ id, name }) => ({ dimensionId: id, dimensionName: name })))
answerBoard(riskSpeechL, ({ dimensionId }, me) => {
  const { speechIds = [] } = riskDimensions(me).find(({ id }) => id === dimensionId) ?? {}
  return speechIds.map(speechId => ({ speechId, speechName: talkPointOf(speechId)!.name }))
})
answerBoard(riskStatByUser, (query, me) => ({
  user: byRisk(staffRows(query, me), me),
  hitCount: risksOf(query, me).filter(counts).length,
  speechName: talkPointOf(query.speechId ?? '')?.name ?? '',
}))
answerBoard(riskStatByTeam, (query, me) => ({ team: byRisk(teamRows(query, me), me) }))
/** What waits for a verdict comes first. */
answerBoard(riskStatDetail, (query, me) => ({
  detail: risksOf(query, me)
    .sort((a, b) => Number(a.checkStatus >= 0) - Number(b.checkStatus >= 0))
    .map(({ hitId, speechId, speechName, text, checkStatus }) => ({ hitId, speechId, speechName, hitText: text, checkStatus })),
}))
