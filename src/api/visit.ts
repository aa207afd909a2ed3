import type { Picture } from './account'
import type { RecordingHits } from './audio'
import type { PageOf } from './page'
import { service } from './endpoint'
import { services } from './services'

/** The servers write a yes as true, 1 or "1": read it with `isTrue`. */
export type Flag = boolean | number | string

// ── A visit and who took part in it ─────────────────────────────────────────

export interface Consultant { id: string, name: string, avatar?: Picture }

export interface VisitRecord {
  id: string
  visitTime?: string
  /** Length of the reception, in milliseconds. */
  visitTimer: number
  /** 31 for the first visit, 32 for the second … */
  cusStatus: number
  visitSpecial?: Flag
  specialReason?: string
  /** Where the visit order came from, and its id there. */
  sourceTypeText?: string
  thirdVisitId?: string
  /** Visits that share a recording with this one. */
  otherVisitCount?: number
  majorSaleUser: Consultant
  minorSaleUsers: Consultant[]
  /** 0 not analysed, 1 running, 2 done, -1 failed; 11, 22 and -11 the same of the transcription. */
  analyzeStatus: number
  /** In hundredths; -1 for none. */
  serviceScore: number
}

export interface VisitCustomer {
  id: string
  name: string
  phone: string
  gender?: number
  avatar?: Picture
  /** A letter: how much the customer wants to buy, as the model judges it. */
  intentLevelAi?: string
  hasDeal: number
  ownerConsultant?: Omit<Consultant, 'id'>
}

export interface VisitModel {
  id: string
  modelName: string
  versionNoText?: string
  /** 2 succeeded, -1 failed. */
  taskStatus: number
}

export interface VisitAudio {
  id: string
  name?: string
  fileId?: { name?: string }
  hasValid: Flag
  /** See `audioStatus`. */
  status: number
  user?: { avatar?: Picture }
  startTime: string
  endTime?: string
  duration: number
  otherVisitCount?: number
}

export interface VisitDetailData {
  visit: VisitRecord
  customer: VisitCustomer
  models?: VisitModel[]
  audios?: VisitAudio[]
  cards?: AnalysisCard[]
  canEditMajorSale?: Flag
  canEditMinorSales?: Flag
}

const { get, post, whole } = service(services.DEFAULT)

export const fetchVisitDetailApi = whole.get<{ id: string }, VisitDetailData>('/app/visit/{id}')
/** The users whose data the current user may see. */
export const authorizedList = get<undefined, { userId: string }[]>('/organization/user/authorized/list')
/** Whether the user may change the customer's deal status. */
export const fetchDealStatusWhiteApi = get<undefined, boolean>('/customer/deal-whitelist')

// ── What the analysis says ──────────────────────────────────────────────────

/** Where something was said. */
export interface HitReference { fileId: { id: string }, speechId: string }
export interface SpeechTag { speechId: string, speechName: string, matches?: HitReference[] }
/** A talk point of a model. `hasSelected`: the consultant mentioned it. */
export interface TalkPoint extends SpeechTag { dimensionId: string, hasSelected: Flag }
export interface LabelDimension { dimensionId: string, dimensionName: string, speechTags?: SpeechTag[] }

interface SceneSpeech { speechId: string, speechName: string, execRate: number | null, ifHaveRange: boolean }
export interface SceneArea {
  areaId: string
  areaName: string
  execRate: number | null
  dimension: { dimensionId: string, speech: SceneSpeech[] }[]
}

export interface CardContent {
  risk: { tags: SpeechTag[] }
  analyze: {
    modelId: string
    models: Pick<VisitModel, 'id' | 'modelName' | 'versionNoText'>[]
    /** In percent. */
    compRate: number
    /** `count` hits; `rate` from 0 to 1. */
    dimensionReaches: { id: string, name: string, count: number, rate: number }[]
    speechTags: TalkPoint[]
  }
  demand: { tags: SpeechTag[], match: number }
  label: { labels: LabelDimension[] }
  scene: { scenes: { id: string, sceneName: string }[], area: SceneArea[], dimensions: Pick<LabelDimension, 'dimensionId' | 'dimensionName'>[] }
}

export type CardType = keyof CardContent
export interface AnalysisCard { id: string, type: string, name?: string }
export interface AnalysisCardData { card: AnalysisCard, data: CardContent[CardType] }

export const fetchVisitCardDataApi = get<{ visitId: string, cardId: string, modelId: string, sceneId: string }, AnalysisCardData>('/app/visit/card/data')

interface HitsOf { fileIdList: string[], speechIdList: string[], portraitValueIdList?: string[], estateId?: string }

export const fetchNlpSpeechHitListApi = get<HitsOf, RecordingHits[]>('/audio/nlp/speech:hitList')
export const fetchNlpValueHitListApi = get<HitsOf, RecordingHits[]>('/audio/nlp/value:hitList')

// ── Changes ─────────────────────────────────────────────────────────────────

export interface SpecialVisit { visitType: string, visitLabel: string, specialReason: string }

/** Returns 1 if a colleague must approve the change first. The calling code explains a refusal, so there is no toast. */
export const visitSpecialApi = whole.post<{ visitId: string, visitSpecial: true } & SpecialVisit, number | null>('/visit/special', { toast: 'none' })
export const fetchVisitSpecialApi = whole.post<{ visitId: string, visitSpecial: false, specialReason: '' }, number | null>('/visit/special')
export const fetchUpdateDealStatusApi = whole.post<{ customerId: string, dealStatus: number }, null>('/customer/deal-setting')
/** The AI expects that the customer will buy. The user gives the reason why that is wrong. */
export const fetchCustomerIntentFbApi = whole.post<{ customerId: string, reason: string }, null>('/customer/intent-feedback')
export const fetchVisitMajorSalesApi = whole.put<{ visitId: string, majorSaleUserId: string }, null>('/app/visit/updateMajorSale')
export const fetchVisitMinorSalesApi = whole.put<{ visitId: string, minorUserIds: string[] }, null>('/app/visit/minor-sales')

export interface ProjectUser { userId: string, userName: string, avatarFileId?: Picture, onTheJob: Flag }

/** No visit order can be created without this list. It fails after 10 seconds, not after the usual minute, so that the user can try again. */
export const fetchProjectUserListApi = get<{ noAdmin: boolean }, ProjectUser[]>('/organization/project/user/list', { timeout: 10000 })

// ── Recordings of a visit, and analysing it again ───────────────────────────

/** One of several visits that share a recording, or are analysed together. */
export interface GroupedVisit {
  visitId: string
  name: string
  phone?: string
  gender?: number
  customerAvatar?: Picture
  userAvatar?: Picture
  /** The user may open this visit and see the phone. */
  hasManageUser: Flag
  visitTime: string
  visitSpecial: Flag
  visitCount: number
}

interface AudioChange { visitId: string, modelIds: string[], audioIds: string[] }

export const getBindGroupApi = get<{ visiId: string }, GroupedVisit[]>('/app/audio/visit/bind/{visiId}')
export const fetchCanBindAudiosApi = post<{ startTime: string, endTime: string, page: number, size: number, excludeAudioIds: string[] }, PageOf<VisitAudio>>('/app/visit/can-bind-audios')
/** The visits to which recordings are bound already. */
export const audioBindGroupApi = whole.post<string[], { audioInfo?: { audioTime: string }, customerInfoVOList?: GroupedVisit[] }[]>('/app/audio/visit/bind/list')
export const fetchVisitUnbindAudiosApi = whole.post<AudioChange, null>('/visit/unbind-audios')
export const fetchVisitBindAudiosApi = whole.post<AudioChange, null>('/visit/bind-audios')

export const modelAvailableList = get<undefined, { id: string, modelName: string, modelCategory: number }[]>('/model/available:list')
export const visitDetailInfo = whole.post<string[], { customerInfoVO?: GroupedVisit, analyzeModels?: { modelId: string }[] }[]>('/visit/detail/info')
export const visitBatchAnalyze = whole.post<{ ids: string[], modelIds: string[], analyzeType: 1, clearCategoryResult: true }, null>('/visit/batch-analyze')
