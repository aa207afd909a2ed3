/*
 * Scores how well visits were conducted and lets managers overrule the result. For each scoring
 * type a raw figure is taken from the hits, transcripts, length or profile, averaged over the
 * recorded visits and scaled to the marks of the project; the sum is the AI score. A manager's
 * decision takes precedence over it. The outcome is written into `score` of the shared visit
 * objects, once at load and again after each decision, so the loop at the end must follow all the
 * tables it uses.
 */
import type { Customer } from './customers'
import type { Visit } from './visits'
import type { LabelGroup, ReachDimension, ScoreRow } from '@/api/customerCards'
import { commentsOn } from './comments'
import { customerOf } from './customers'
import { dimensions } from './dimensions'
import { hits } from './models'
import { recordings } from './recordings'
import { minutesOf, visitOf, visits } from './visits'

/**
 * An empty list gives 0 instead of NaN.
 */
const mean = (values: number[]) => values.length ? Math.round(values.reduce((sum, value) => sum + value, 0) / values.length) : 0
const percent = (part: number, whole: number) => whole ? Math.round(100 * part / whole) : 0

// ── Talk points reached ─────────────────────────────────────────────────────

export function reachOf(customerId: string, audioIds: string[], modelId: string): ReachDimension[] {
  // Hits are limited to the given recordings, but comments are counted for the customer as a
  // whole.
  const own = hits.filter(({ audioId }) => audioIds.includes(audioId))
  return dimensions.filter(dimension => dimension.modelId === modelId).map(({ name, points }) => {
    const speeches = points.map(({ id, name }) => {
      const found = own.filter(({ speechId }) => speechId === id)
      return { speechId: id, speechName: name, matchCount: found.length, commentCount: commentsOn(customerId, id).length, audioIds: [...new Set(found.map(({ audioId }) => audioId))] }
    })
    // A point counts once however often it was told: two of three points reached give a rate of
    // 67.
    const count = speeches.filter(({ matchCount }) => matchCount).length
    return { name, count, total: speeches.length, rate: percent(count, speeches.length), commentCount: speeches.reduce((sum, { commentCount }) => sum + commentCount, 0), speeches }
  })
}

function reachRate(customerId: string, audioIds: string[], modelId: string): number {
  const reached = reachOf(customerId, audioIds, modelId)
  // Adds up the points before dividing, so large groups weigh more: 1 of 2 and 3 of 3 make 4 of 5,
  // or 80, not the mean of 50 and 100.
  return percent(reached.reduce((sum, { count }) => sum + count, 0), reached.reduce((sum, { total }) => sum + total, 0))
}

// ── What the recordings tell ────────────────────────────────────────────────

/** How much of the talking the customers do. */
function customerShare(audioIds: string[]): number {
  const said = recordings.filter(({ id }) => audioIds.includes(id)).flatMap(({ transcriptList }) => transcriptList)
  // Measures speaking time, so pauses between sentences do not count. Customers with 20 seconds
  // against the consultant's 60 have a share of 25.
  const length = (sentences: typeof said) => sentences.reduce((sum, { beginTime, endTime }) => sum + endTime - beginTime, 0)
  return percent(length(said.filter(({ role }) => role !== -1)), length(said))
}

export function labelsOf({ profile }: Customer): LabelGroup[] {
  return [
    { labelGroup: '客户关注', labelValue: profile.concerns },
    { labelGroup: '购房需求', labelValue: [profile.purpose, profile.rooms, profile.budget] },
    { labelGroup: '家庭情况', labelValue: [profile.family, profile.bought] },
  ]
}

// ── Scores ──────────────────────────────────────────────────────────────────

/** Full marks by scoring type; one project has customer labels scored too. */
const marks: Record<string, [scoringType: number, totalScore: number][]> = {
  502: [[1, 25], [2, 25], [4, 20], [3, 15], [5, 15]],
  default: [[1, 30], [2, 30], [4, 25], [3, 15]],
}

/** What earns the full mark, where that is not 100 %. */
const enough: Record<number, number> = { 3: 45, 4: 40, 5: 6 }

/**
 * The units differ: 1, 2 and 4 are percentages, 3 is minutes and 5 a number of labels. `enough`
 * has to be given in the same unit.
 */
const figures: Record<number, (customer: Customer, visit: Visit) => number> = {
  1: ({ id }, { recordingIds }) => reachRate(id, recordingIds, '801'),
  2: ({ id }, { recordingIds }) => reachRate(id, recordingIds, '802'),
  3: (_, visit) => minutesOf(visit),
  4: (_, { recordingIds }) => customerShare(recordingIds),
  // Five labels are fixed and each concern adds one, so a single concern already reaches the 6
  // that earn the full mark.
  5: customer => labelsOf(customer).flatMap(({ labelValue }) => labelValue).length,
}

/** Of one visit, or the mean of several; without a recording there is nothing to score. */
export function scoreRows(customer: Customer, of: Visit[]): ScoreRow[] {
  const scored = of.filter(({ recordingIds }) => recordingIds.length)
  return (marks[customer.estateId] ?? marks.default!).map(([scoringType, totalScore]) => {
    // The mean is taken before the cap, so a long visit can make up for a short one: 10 and 90
    // minutes average 50 and earn the full mark.
    const implementationData = mean(scored.map(visit => figures[scoringType]!(customer, visit)))
    // For 30 minutes out of 45 and a total of 15 the score is 10. -1 means not scored, as opposed
    // to a real 0.
    const score = scored.length ? Math.round(totalScore * Math.min(1, implementationData / (enough[scoringType] ?? 100))) : -1
    return { scoringType, score, totalScore, implementationData }
  })
}

/**
 * A single unscored row makes the whole -1, so that it never lowers a sum.
 */
export const aiScore = (rows: ScoreRow[]) => rows.some(({ score }) => score < 0) ? -1 : rows.reduce((sum, { score }) => sum + score, 0)

/** What managers decided in place of the AI, newest first; the customer's id stands for all visits together. */
interface Decision { about: string, time: number, userId: string, score: number, hasReset: boolean }
export const decisions: Decision[] = []
/**
 * Takes the first match, which is the newest since `decide` adds at the front. After a reset the
 * AI score applies again, not an older decision.
 */
export function manualScore(about: string): number | undefined {
  const last = decisions.find(decision => decision.about === about)
  return last && !last.hasReset ? last.score : undefined
}

/**
 * `??` lets a manual score of 0 stand.
 */
const effectiveScore = (visit: Visit) => manualScore(visit.id) ?? aiScore(scoreRows(customerOf(visit.customerId)!, [visit]))

export function decide(decision: Decision): void {
  // Must come before the new score is worked out, which reads this list. If `visitOf` finds no
  // visit, the decision is only recorded.
  decisions.unshift(decision)
  const visit = visitOf(decision.about)
  if (visit)
    visit.score = effectiveScore(visit)
}

// Every page shows the same score for a visit.
for (const visit of visits.filter(({ recordingIds }) => recordingIds.length))
  visit.score = effectiveScore(visit)
