import type { Visit } from '../visits/visits'
import type { Customer } from './customers'
import type { LabelGroup, ReachDimension, ScoreRow } from '@/api/customerCards'
import { dimensionsOf, hitsOf, talkPointOf } from '../models/models'
import { demandRate, executionRate, hasTranscript, interactionRate, wholePercent } from '../visits/visitFacts'
import { minutesOf } from '../visits/visits'
import { commentsOn } from './comments'
import { customerOf } from './customers'
import { visitsBy } from './customerVisits'

const mean = (values: number[]) => values.length ? Math.round(values.reduce((sum, value) => sum + value, 0) / values.length) : 0

/** The talk points that were reached, by dimension. */
export function reachOf(customerId: string, audioIds: string[], modelId: string): ReachDimension[] {
  const hits = audioIds.flatMap(hitsOf)
  return dimensionsOf(modelId).map(({ name, speechIds }) => {
    const speeches = speechIds.map((speechId) => {
      const pointHits = hits.filter(hit => hit.speechId === speechId)
      return {
        speechId,
        speechName: talkPointOf(speechId)!.name,
        matchCount: pointHits.length,
        commentCount: commentsOn(customerId, speechId).length,
        audioIds: [...new Set(pointHits.map(({ audioId }) => audioId))],
      }
    })
    const count = speeches.filter(({ matchCount }) => matchCount).length
    return {
      name,
      count,
      total: speeches.length,
      rate: wholePercent(count, speeches.length),
      commentCount: speeches.reduce((sum, { commentCount }) => sum + commentCount, 0),
      speeches,
    }
  })
}

export function labelsOf({ profile }: Customer): LabelGroup[] {
  return [
    { labelGroup: '客户关注', labelValue: profile.concerns },
    { labelGroup: '购房需求', labelValue: [profile.purpose, profile.rooms, profile.budget].filter(Boolean) },
    { labelGroup: '家庭情况', labelValue: [profile.family, profile.bought].filter(Boolean) },
  ].filter(({ labelValue }) => labelValue.length)
}

// ── Scores ──────────────────────────────────────────────────────────────────

/** The highest score of each scoring type. One project also scores customer labels. */
const maxScores: Record<string, [scoringType: number, totalScore: number][]> = {
  502: [[1, 25], [2, 25], [4, 20], [3, 15], [5, 15]],
  default: [[1, 30], [2, 30], [4, 25], [3, 15]],
}

/** The value that earns the highest score, for the types where it isn't 100. */
const fullScoreValues: Record<number, number> = { 3: 45, 4: 40, 5: 6 }

const figures: Record<number, (visit: Visit, customer: Customer) => number> = {
  1: executionRate,
  2: demandRate,
  3: minutesOf,
  4: interactionRate,
  5: (_, customer) => labelsOf(customer).flatMap(({ labelValue }) => labelValue).filter(Boolean).length,
}

/** The scores of one visit, or of several visits on average. */
export function scoreRows(customer: Customer, of: Visit[]): ScoreRow[] {
  const scored = of.filter(hasTranscript)
  return (maxScores[customer.estateId] ?? maxScores.default!).map(([scoringType, totalScore]) => {
    const implementationData = mean(scored.map(visit => figures[scoringType]!(visit, customer)))
    const score = scored.length ? Math.round(totalScore * Math.min(1, implementationData / (fullScoreValues[scoringType] ?? 100))) : -1
    return { scoringType, score, totalScore, implementationData }
  })
}

export const aiScore = (rows: ScoreRow[]) => rows.some(({ score }) => score < 0) ? -1 : rows.reduce((sum, { score }) => sum + score, 0)

/** The scores that managers have set in place of the AI's, the newest first. `about`: a visit's id, or the customer's id for all visits together. */
interface Decision { about: string, time: number, userId: string, score: number, hasReset: boolean }
export const decisions: Decision[] = []
export const addDecision = (decision: Decision) => void decisions.unshift(decision)
export function manualScore(about: string): number | undefined {
  const last = decisions.find(decision => decision.about === about)
  return last && !last.hasReset ? last.score : undefined
}

/** -1: the visit has no score. */
export const scoreOfVisit = (visit: Visit) => manualScore(visit.id) ?? aiScore(scoreRows(customerOf(visit.customerId)!, [visit]))
/** Answers about visits contain scores in hundredths. */
export const inHundredths = (score: number) => score < 0 ? -1 : Math.round(score * 100)
/** The score of all visits together; -1: there is no score. */
export const scoreOfCustomer = (customer: Customer) => manualScore(customer.id) ?? aiScore(scoreRows(customer, visitsBy(customer)))
