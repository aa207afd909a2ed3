import type { Picture } from './account'
import type { DizevId, ZeVovozId } from './customerDetail'
import { service } from './endpoint'
import { services } from './services'

/** The results of analysing a customer's visits. */

/** A visit as the slider shows it. Its number is `visitTimes` or `visitCount`, depending on the service: -1 for all visits, 5 for the fifth and later ones. */
export interface VisitTab {
  visitTimes?: number
  visitCount?: number
  visitTime?: string
  visitSpecial?: boolean
  audioCount?: number
  hasVideo?: boolean
  audioIds?: string[]
}

// ── Service score ───────────────────────────────────────────────────────────

/** Most requests about the score of a visit send this whole object back. */
export interface ScoredVisit extends VisitTab { visitTimes: number, visitId: string, customerId: ZeVovozId }

/** `scoringType`: 1 sales talk, 2 needs, 3 reception time, 4 interaction, 5 labels. */
export interface ScoreRow {
  scoringType: number
  /** Below 0: not scored. */
  score: number
  totalScore?: number
  /** The figure behind the score, such as the share of talk points reached. */
  implementationData?: number
}
/** `type`: 1 the AI's score, 2 a person's. A score of -1: there is none. */
export interface ScoreCard { serviceScore: number, type: number, visitScoreDetailList?: ScoreRow[] }
export interface ScoreDetail extends ScoreRow { rate?: number }

export interface ScoreChange { createTime?: string, type: number, hasReset: number, operatorUserName?: string, score: number }
export interface ScoreFlow {
  noScore: boolean
  /** The score that a person has given. */
  serviceScore?: number
  aiServiceScore?: number
  scoreFlowVOList?: ScoreChange[]
}
export interface LabelGroup { labelGroup: string, labelValue?: string[] }

const { get, post } = service(services.DEFAULT)

/** An empty list means that nothing is scored: for this customer or, without one, in the whole project. */
export const visitScoreFindConfig = get<{ customerId: ZeVovozId } | undefined, object[]>('/visit-score/find/config')
export const sellingPointReachRecord = get<{ customerId: ZeVovozId }, ScoredVisit[]>('/visit-score/card/selling-point-reach-record')
export const visitScoreCardInfo = post<Partial<ScoredVisit>, ScoreCard>('/visit-score/card/info')
export const cardFlowList = post<ScoredVisit, ScoreFlow>('/visit-score/card/flow/list')
export const cardDetailInfo = post<ScoredVisit & { type: number }, ScoreDetail>('/visit-score/card/detail/info')
export const labelDetail = post<ScoredVisit, LabelGroup[]>('/visit-score/card/label/detail')
/** `hasReset` 1 goes back to the AI's score. */
export const visitScoreCardReset = post<ScoredVisit & { hasReset: 0 | 1, score?: string }, null>('/visit-score/card/reset')

// ── Talk points reached ─────────────────────────────────────────────────────

export interface ReachedPoint { speechId: string, speechName: string, matchCount: number, commentCount: number, audioIds: string[] }
export interface ReachDimension {
  name: string
  count?: number
  total?: number
  rate?: number
  commentCount?: number
  speeches?: ReachedPoint[]
}
export interface ReachVisit extends VisitTab { visitTimes: number, dimensions: ReachDimension[] }

export const visitScoreSellingPointReach = post<{ visitId: string, customerId: ZeVovozId, type: number, modelType: number }, { points: ReachVisit[] }>('/visit-score/card/selling-point-reach')

const dizev = service(services.DIZEV)

export const sellingPointReach = dizev.get<{ customerId: ZeVovozId, excludeFirstVisit: boolean }, { show: boolean, points: ReachVisit[] }>('/app/dizev/tavo/customer/selling-point-reach')

// ── What the customer cares about, and objects to ───────────────────────────

export interface FocusPoint {
  id: string
  /** The customer's words. */
  valueStr: string
  /** It has comments. */
  focus: boolean
  isNew: boolean
  audios: { id: string, fileId: Picture }[]
  /** Milliseconds into the recording. */
  beginTime: number
  endTime: number
  textFragment: string
}
export interface FocusVisit extends VisitTab { visitCount: number, focusList: FocusPoint[] }
export interface FocusPoints { show: boolean, allPoints: FocusPoint[], points: FocusVisit[] }

export const focusList = dizev.get<{ customerId: DizevId }, FocusPoints>('/focus/tavo/list')
export const pointList = dizev.get<{ customerId: DizevId }, FocusPoints>('/focus/tavo/point/list')
/** Only the points that have comments. */
export const likeList = dizev.get<{ customerId: DizevId }, FocusPoints>('/focus/tavo/like/list')
export const deleteFocus = dizev.del<{ id: string, reason: string }, null>('/focus/delete-focus')

// ── Risks ───────────────────────────────────────────────────────────────────

export interface RiskPoint {
  speechId: string
  speechName: string
  hasSelected: boolean
  isNew: boolean
  dimensionName?: string
  matches: { audioId: string }[]
}

export const riskList = dizev.get<{ customerId: ZeVovozId }, { risk: { tags: RiskPoint[], match: number } }>('/risk/tavo/list')
