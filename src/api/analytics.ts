import type { Picture } from './account'
import type { PageOf } from './page'
import { service } from './endpoint'
import { services } from './services'

/** One condition on a field of the customer book. */
export interface Condition {
  fieldCode: string
  fieldName: string
  fieldFormat: number
  values: (string | number)[]
  [more: string]: unknown
}

/** Selects customers: those in the groups who meet all conditions. */
export interface CustomerFilter { groupId?: string | number, tempCondition: { groupIds: (string | number)[], conditions: Condition[] } }

export interface Band { start: number | '', end: number | '' }

/** What a card shows and counts. Each kind of card uses its own keys, and `dimension` means something different in almost every kind. */
export interface CardConfig {
  limit?: number | string
  dimension?: string
  /** Whether visits or customers are counted, for cards whose `dimension` means something else. */
  statDimension?: string
  showDimension?: string
  /** Which of the card's figures is chosen. */
  indicator?: string
  visitType?: string
  visitTypes?: string[]
  intervals?: Band[]
  intentLevels?: string[]
  dealStatus?: number[]
  indicators?: string[]
  saleIndicators?: string[]
  manageIndicators?: string[]
  dimensionList?: string[]
  label?: string
  modelId?: string
}

export interface StatQuery {
  dateType: string
  /** The card's settings as JSON text. */
  config: string
  startTime: string
  endTime: string
  customerParam: CustomerFilter | null
  tenantId?: string
  estateId?: string
}

export interface Person { userId: string, userName: string, teamName: string, avatar?: Picture }
/** `variance`: how much the consultants differ, or the benchmark of the industry. */
export interface Rate { rate: number | null, variance: number }
export interface Measure { statisticData: number | null, variance: number }
export interface RankedRate { speechId: string, speechName: string, rate: number | null }
export interface RankedCount { speechId: string, speechName: string, num: number }
export interface RankedWord { speechId: string, ruleName: string, num: number }
/** A card requests only its first rows. */
export interface Rows { size: number, page?: number }
export interface Model { modelId: string, modelName: string }
export interface HotWordDimension { dimensionId: string, dimensionName: string }

export interface VisitFigures {
  visitNumberDTO: {
    totalVisit: number
    totalVisitMoM: number
    firstVisit: number
    secondVisit: number
    manyVisit: number
    specialVisit: number
  }
  /** Where the newest visit came from: 0 a consultant, 1 the API, 2 an imported table. */
  lastSyncType: number
  lastSyncTime: string
}
/** A negative sign only means that the figure has fallen since the previous period. */
export interface UsageFigures { usage: number, review: number, learn: number, share: number, cusComment: number, audioComment: number }
interface Share { id: string, count: number, rate: number, total: number }

const { get, post } = service(services.LUMEN)
const stat = <Out, More = object>(path: string) => post<StatQuery & More, Out>(path)

export const dataVisit = stat<VisitFigures>('/data/visit')
export const visitTimerStat = stat<{ start: number, end: number, visitNum: number, visitRate: number }[]>('/visit/timer/stat')
export const avgStat = stat<{ avgVisitTimer: number | null, variance: number }>('/visit/timer/avg/stat')
export const intentCard = stat<{ intentLevels: (Share & { intentLevel: string })[] }>('/data/intent/card')
export const dealCard = stat<{ deals: (Share & { dealText: string })[] }>('/data/deal/card')
export const portraitInsightCard = stat<{ portraits: { fieldCode: string, fieldName: string, count: number }[] }>('/data/portrait-insight/card')
export const dataResistancePoint = stat<{ resistancePoints: { id: string, className: string, cusNumber: number, rate: number | null }[] }>('/data/resistance-point')
export const dataUsageData = stat<{ user: UsageFigures, manager: UsageFigures }>('/data/usage-data')
export const dataJobPerformance = stat<{ audioRate: Rate, dizevRate: Rate, userAudioRates: (Person & { rate: number | null })[], userDizevRates: (Person & { rate: number | null })[] }>('/data/job-performance')
export const workQualityStat = stat<{ serviceScore: Measure, visitTimer: Measure }>('/work/quality/stat')
export const workQualityuserStat = stat<Record<'serviceScoreList' | 'visitTimerList', (Person & { statisticData: number | null })[]>, { teamId?: string }>('/work/quality/user/stat')

/** `modelCategory`: 1 sales talk, 2 needs. */
export const pinModelList = stat<Model[], { modelCategory: number, showDimension?: string }>('/data/pin-talk/model/list')
export const cardStat = stat<Rate, { modelId: string }>('/data/pin-talk/card-stat')
export const lastSyncTime = get<undefined, string>('/data/pin-talk/last-sync-time')
export const needCardStat = stat<Rate, { modelId: string }>('/data/demand/card-stat')
export const needLastSyncTime = get<undefined, string>('/data/demand/last-sync-time')
export const rhetoricCardStat = stat<{ editCount: number, wordCount: number, lookCount: number }>('/rhetoric/card-stat')
export const hotWordsDimensionList = post<undefined, HotWordDimension[]>('/sale/hot/words/dimension/list')
export const hotWordsStatList = stat<PageOf<RankedWord>, Rows & { dimensionId: string }>('/sale/hot/words/stat')
export const projectSaleStat = stat<PageOf<RankedRate>, Rows & { visitType: string, sort?: string }>('/speech/sale/stat')
export const demandStat = stat<PageOf<RankedRate>, Rows & { visitType: string, sort?: string }>('/demand/stat')
export const riskAllStat = stat<{ num: number }, { dimension: string }>('/risk/all/stat')
export const riskStat = stat<PageOf<RankedCount>, Rows & { dimension: string }>('/risk/stat')
export const visitStat = stat<{ visitLabel: string, num: number }[], { size?: number, dimension?: string }>('/special/visit/stat')

/** "gt" is a rise. */
interface Trend { trend?: string }
export interface MonthReport {
  business?: {
    deal?: Trend & { dealRate: number | null, rate: number }
    visit?: {
      visitTotal: number
      dayVisit: number
      dayTrend?: string
      dayRate: number
      againVisitRate: number | null
      againTrend?: string
      againRate: number
    }
  }
  customerManager?: {
    pointList?: { pointName: string, rate: number | null }[]
    intent?: { aiIntent: number, checkIntentEq: number, differenceIntentEq: number, rate: number | null }
  }
  teamManager?: Partial<Record<'tallCoverRateList' | 'lowCoverRateList' | 'tallPerfectRateList' | 'lowPerfectRateList', { userName: string, rate: number | null }[]>>
  saleManager?: Partial<Record<'saleRate' | 'demandRate', Trend & Rate & { yoyRate: number }>> & { sellPointList?: { speechName: string }[] }
  riskManager?: {
    riskStat?: { allRisk: number, effectiveRisk: number, invalidRisk: number }
    riskRank?: { speechName: string }[]
    specialVisitStat?: { num: number, effectiveVisit: number, invalidVisit: number }
  }
}
export const reportUserStat = get<undefined, MonthReport | null>('/month/report/user/stat')
