import type { Picture } from './account'
import type { PageOf } from './page'
import { service } from './endpoint'
import { services } from './services'

// ── What is asked for ───────────────────────────────────────────────────────

export interface Period {
  startTime: string
  endTime: string
  /** One id, or none for all teams. */
  teamIds: string[]
  timeType?: string
}

interface WithinTeams { targetTeamIds?: string[] }
interface OfUsers { targetUserIds?: string[] }

// ── Who a row is about ──────────────────────────────────────────────────────

export interface StaffRow {
  userId: string
  userName: string
  avatar?: Picture
  /** 0: has left. */
  onTheJob: number
}
export interface TeamRow { teamId: string, teamName: string, logo?: Picture }
export interface EstateRow { estateId: string, estateName: string, estateLogo?: Picture }

// ── Cards ───────────────────────────────────────────────────────────────────

export type CardCode
  = | 'visit' | 'audio' | 'transform' | 'highIntent' | 'riskCard'
    | 'saleCard' | 'demandCard' | 'sceneCard' | 'portraitCard' | 'tagCard'
    | 'serveDur' | 'essayContribute' | 'essayLearn'

export interface CockpitCard {
  cardId: string
  cardCode: CardCode
  cardName: string
  /** The model, dimension, scene or talk point that the card is bound to. */
  modelId?: string
  modelCategory?: string
  rank: number
}

const { get, post, put } = service(services.DEFAULT)

export const cardAvaliable = get<undefined, { leftCards: CockpitCard[], rightCards: CockpitCard[] }>('/board/card:avaliable')
/** All cards, also those that the project has hidden. */
export const cardAll = get<undefined, (CockpitCard & { hasShow: boolean })[]>('/board/card:all')
export const cardSwitch = put<{ cardId: string, hasShow: boolean }, null>('/board/card:switch')

// ── Visits and recordings ───────────────────────────────────────────────────

/** The count, the count of the previous period, and the change in percent. */
export interface Change { current: number, period: number, ringRate: number }
type VisitKind = 'visitStat' | 'firstVisitStat' | 'secondVisitStat' | 'repeatVisitStat' | 'specialVisitStat' | 'visitCusStat'

export interface AudioStat {
  visit: { visitTotal: number, audioTotal: number, unAudioVisitTotal: number, audioRate: number }
  saleMajor: { onlyMajor: number, hasSupport: number }
  audio: { audioTotal: number, bindAudio: number, unBindAudio: number, bindAudioRate: number }
  audioException: { invalidAudio: number, shortAudio: number, manyAudio: number, exceptionRate: number }
}

export const visitStatistic = get<Period, Record<VisitKind, Change>>('/board/visit:statistic')
export const audioStat = get<Period & OfUsers, AudioStat>('/board/audio:stat')
export const transformStat = get<{ visitType: string, timeType: string, teamIds: string[], modelId: string }, { field: string, cusValue: number, transformValue: number }[]>('/board/transform:stat')

/** One figure of a team or a consultant. `ringRate`: its change in percent, a share, or a second count, depending on the kind of figure. */
interface Total { statisticData: number, ringRate: number }
export interface TeamTotal extends Total { teamId: string, teamName?: string }
export interface UserTotal extends Total { userId: string, userName: string, onTheJob: number }
/** The page that shows these totals sends the query of its own address. */
type TotalsOf = Partial<Period> & { type?: string }

export const boardTeam = post<TotalsOf, TeamTotal[]>('/board/team:stat')
export const boardUser = post<TotalsOf & { teamId: string }, { teamId: string, userdataList: UserTotal[] }>('/board/user:stat')

// ── Words of customers ──────────────────────────────────────────────────────

export interface Dimension { dimensionId: string, dimensionName: string }
/** `score`: the number of customers who spoke about it. */
export interface RankedWord { speechId: string, speechName: string, score: number, dimensionId: string, dimensionName: string }
type WordsOf = Period & { cusStatus?: string, dimensionId?: string }

export const dimensionSelectList = get<undefined, Dimension[]>('/board/portrait:dimension:selectList')
export const tagDimensionSelectList = get<undefined, Dimension[]>('/board/tag:dimension:selectList')
export const speechRank = get<WordsOf, { speechRank: RankedWord[] }>('/board/portrait:speech:rank')
export const tagRank = get<WordsOf, { tagSpeechRank: RankedWord[] }>('/board/tag:rank')

// ── Risks ───────────────────────────────────────────────────────────────────

type RisksOf = Period & WithinTeams & OfUsers & { modelCategory?: string, dimensionId?: string, speechId?: string }
interface Risks { validRisk: number, review: number }
/** `checkStatus` -1: not yet judged. */
export interface RiskHit { hitId: string, speechId: string, speechName: string, hitText: string, checkStatus: number }

export const riskDimensionL = get<undefined, Dimension[]>('/board/risk:dimension')
export const riskSpeechL = get<{ dimensionId: string }, Pick<RankedWord, 'speechId' | 'speechName'>[]>('/board/risk:speech')
export const riskStatByUser = get<RisksOf, { user: (StaffRow & Risks)[], hitCount: number, speechName: string }>('/board/risk:statByUser')
export const riskStatByTeam = get<RisksOf, { team: (TeamRow & Risks)[] }>('/board/risk:statByTeam')
export const riskStatDetail = get<RisksOf, { detail: RiskHit[] }>('/board/risk:statDetail')

// ── Talk models and routes: how much of them was carried out, in percent ────

/** Null if there was no reception in which it could have been said. */
interface Executed { execRate: number | null }

export interface SpeechRate extends Executed { speechId: string, speechName: string }
export interface DimensionRate extends Executed { dimensionName: string, speech: SpeechRate[] }
/** Some answers call the list `dimension`. */
export interface ModelRate extends Executed { dimensionRate?: DimensionRate[], dimension?: DimensionRate[] }
type ModelOf = Period & WithinTeams & { modelId: string, modelCategory: string, versionNo?: string }

export const saleModelStatByUser = get<ModelOf, { user: (StaffRow & ModelRate)[] }>('/board/saleModel:statByUser')
export const saleModelStatByTeam = get<ModelOf, { team: (TeamRow & ModelRate)[] }>('/board/saleModel:statByTeam')
export const saleModelStatByEstate = get<ModelOf, EstateRow & ModelRate>('/board/saleModel:statByEstate')

/** A table: the areas of the route against the dimensions of the talk. */
export interface RouteRate extends Executed {
  dimensions: Dimension[]
  area: (Executed & { areaId: string, areaName: string, dimension: AreaDimension[] })[]
}
interface AreaDimension extends Dimension, Executed {
  modelId: string
  modelName: string
  speech: (SpeechRate & { ifHaveRange: boolean })[]
}
type RouteOf = Period & WithinTeams & { sceneId: string, modelCategory: string }

export const sceneStatByUser = get<RouteOf, { user: (StaffRow & RouteRate)[] }>('/board/scene:statByUser')
export const sceneStatByTeam = get<RouteOf, { team: (TeamRow & RouteRate)[] }>('/board/scene:statByTeam')
export const sceneStatByEstate = get<RouteOf, EstateRow & RouteRate>('/board/scene:statByEstate')

// ── Reception time, in hours ────────────────────────────────────────────────

interface ServeTime { serveTotal: number, avgServeTotal: number | null }

export const serveStat = get<Period & WithinTeams, ServeTime>('/board/serve:stat')
export const userRank = get<Period & WithinTeams, { user: (StaffRow & ServeTime)[] }>('/board/serve:user:rank')
export const teamRank = get<Period & WithinTeams, { team: (TeamRow & ServeTime)[] }>('/board/serve:team:rank')

// ── Essays ──────────────────────────────────────────────────────────────────

type EssaysOf = Period & WithinTeams & { modelCategory?: string, modelId?: string, dimensionId?: string, speechId?: string }
interface Learned { learnCount: number, learnedEssayCount: number, unLearnEssayCount: number, completeRate: number }
interface Contributed { contributeCount: number, acceptCount: number, speechCount: number }
interface ContributedBySpeech { modelName: string, dimensionName: string, speechName: string, contributeTotal: number, acceptTotal: number }

export const essayLearnStat = get<EssaysOf, { learnTotal: number, completeRate: number }>('/board/essay:learnStat')
export const essayLearnStatByUser = get<EssaysOf, { detail: (StaffRow & Learned)[] }>('/board/essay:learnStatByUser')
export const essayLearnStatByTeam = get<EssaysOf, { detail: (TeamRow & Learned)[] }>('/board/essay:learnStatByTeam')
export const essayContributeStat = get<EssaysOf, { contributeTotal: number, acceptTotal: number }>('/board/essay:contributeStat')
export const essayContributeStatByUser = get<EssaysOf, { detail: (StaffRow & Contributed)[] }>('/board/essay:contributeStatByUser')
export const essayContributeStatByTeam = get<EssaysOf, { detail: (TeamRow & Contributed)[] }>('/board/essay:contributeStatByTeam')
export const essayContributeStatDetail = get<EssaysOf & OfUsers, { detail: ContributedBySpeech[] }>('/board/essay:contributeStatDetail')

// ── Customers of high intent ────────────────────────────────────────────────

interface Intents { highIntentTotal: number, inviteTotal: number, visitedTotal: number, unInviteTotal: number }

export interface IntentCustomer {
  cusId: string
  cusName: string
  phone: string
  gender: number
  customerAvatar?: Picture
  /** The consultant's. */
  avatar?: Picture
  visitStartTime: string
  /** 0 not invited, 1 invited, 2 came back. */
  inviteStatus: number
  /** Where in which recording the invitation was said. */
  invitedDetails: { fileId: { id: string }, speechId: string }[]
}

export const intentStatByCus = get<Period, Omit<Change, 'period'> & { intentRate: number }>('/board/cus:intent:statByCus')
export const intentStatByUser = get<Period & WithinTeams, (StaffRow & Intents)[]>('/board/cus:intent:statByUser')
export const intentStatByTeam = get<Period, (TeamRow & Intents & { highIntentRate?: number })[]>('/board/cus:intent:statByTeam')
export const intentPageByCus = get<Period & OfUsers & { page: number, size: number, intent: string, intentLevelAi: string }, PageOf<IntentCustomer>>('/board/cus:intent:pageByCus')
/** By which talk points an invitation is recognised. */
export const intentSpeech = get<undefined, Pick<RankedWord, 'speechId' | 'speechName'>[]>('/board/cus:intent:speech')
export const intentMarkIntent = put<{ customerId: string, reason: string }, null>('/board/cus:intent:markIntent')
