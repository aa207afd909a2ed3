import type { Picture } from './account'
import type { OfCustomer } from './assessment'
import type { Sentence } from './audio'
import type { CustomerRow } from './customer'
import type { DizevId, TavoId } from './customerDetail'
import type { HeldRight } from './organization'
import type { PageOf } from './page'
import type { TableField } from '@/utils/answers'
import { service } from './endpoint'
import { services } from './services'

interface OfEvent { eventRecordId: string }
interface OfMeeting { sopId: string }

const { get, post, whole } = service(services.DIZEV)
const voice = service(services.DEFAULT)

/** The rights of the assessment service. */
export const getPermission = get<undefined, HeldRight[]>('/permission')

// ── The work list ───────────────────────────────────────────────────────────

/** A table to be completed. */
export interface AssessmentRow {
  eventRecordId: string
  /** 0 to be completed, 1 complete, -1 no table is needed, for the reason in `remark`. */
  status: number
  remark?: string
  cusName: string
  cusStatus?: string
  majorUserName?: string
  isShare?: boolean
  createTime?: string
  cusHead?: Picture
}

export const getDizevPage = post<{ page: number, size: number, statusList: string[], startTime: string, endTime: string, userIds?: string[] }, PageOf<AssessmentRow> & { page: number }>('/app/dizev/page')
/** How complete each table is, in percent, by the event's id. */
export const getDizevRate = post<{ eventRecordIds: string[] }, Record<string, number>>('/app/dizev/page/score', { toast: 'none' })

// ── One customer ────────────────────────────────────────────────────────────

export interface AssessedCustomer {
  cusId: DizevId
  tavoId: TavoId
  cusName: string
  cusGender?: string
  cusHead?: Picture
  cusStatus?: string
  majorUserName?: string
  dealStatus?: number
  aiIntentLevel?: string
}

export const entryTypes = { table: 1, recorded: 3, timed: 4 } as const

/** A table after a visit, or a meeting. */
export interface HistoryEntry {
  type: typeof entryTypes[keyof typeof entryTypes]
  name: string
  createTime: string
  avatar?: Picture
  /** For a table only, as in the work list. */
  status?: number
  remark?: string
  eventRecordId?: string
  /** For a meeting only: its length in seconds, and its id if it was recorded. */
  duration?: number
  bizId?: string
}

export interface AssessmentHistory { cusVisitInfo?: AssessedCustomer, eventRecordInfos?: HistoryEntry[] }

export const fetchDizevDetailV2Api = get<OfEvent, AssessmentHistory>('/app/dizev/v2/detail')
export const fetchCollaborateCusCountApi = get<OfEvent, number>('/app/dizev/manage/collaborate/cus-count')
export const fetchAiRateApi = get<OfEvent, number>('/app/dizev/ai-rate')
export const fetchPanDurationApi = get<OfEvent, number>('/app/dizev/pan-duration')

export const fetchTavoDizevDetailV2Api = get<OfCustomer, AssessmentHistory>('/app/dizev/tavo/v2/detail')
/** The same at its old address, for older versions of the app. */
export const dizevDetail = get<OfCustomer, AssessmentHistory>('/app/dizev/tavo/detail')
export const fetchTavoCollaborateCusCountApi = get<OfCustomer, number>('/app/dizev/tavo/manage/collaborate/cus-count')
export const fetchTavoAiRateApi = get<OfCustomer, number>('/app/dizev/tavo/ai-rate')
export const fetchTavoPanDurationApi = get<OfCustomer, number>('/app/dizev/tavo/pan-duration')

// ── A meeting ───────────────────────────────────────────────────────────────

export type MeetingType = typeof entryTypes['recorded' | 'timed']

/** `stage`: how many of the three stages are over. The third ends when the record of the meeting has been written: `status` is then 2, or 3 if nothing is left to do. */
export interface Procedure { id: string, stage: number, status: number, visitId: string }

export const fetchHasSopApi = whole.get<undefined, boolean>('/dizev/sop/has-auth')
/** Null: there has been no meeting. */
export const fetchLastDizevSopApi = whole.get<{ tavoId: TavoId, type: MeetingType }, Procedure | null>('/dizev/sop/last-dizev-sop')
/** The stage at which a new meeting begins, counted from 1, and the visit that it is about (`bizId`). Without a visit, no meeting is due. */
export const fetchSopStageApi = whole.post<{ tavoId: TavoId }, { stage?: number, bizId?: string } | null>('/dizev/sop/v2/{tavoId}/stage')
/** Only the visit that a new meeting would be about; null if there is none. */
export const fetchGetVisitIdByTavoIdApi = whole.get<{ tavoId: TavoId }, string | null>('/dizev/sop/by-tavoId/{tavoId}')

export interface StageReport {
  /** Missing for a new meeting. */
  id?: string
  visitId: string
  customerId: TavoId
  type: MeetingType
  fileId: string
  /** Seconds of the whole meeting. */
  duration: number
  stage: number
}
/** Returns the meeting's id. */
export const fetchDizevSopSubmitApi = whole.post<StageReport, string>('/dizev/sop/v2/submit', { changesCustomer: 'customerId' })

export interface MeetingRecord {
  /** 0 and 1 while it is being written. */
  status: number
  summary?: string
  createTime?: string
  duration?: number
  creatorName?: string
  creatorHeadUrl?: string
}
export const fetchSopDetailV2Api = whole.post<OfMeeting, MeetingRecord>('/dizev/sop/v2/detail/{sopId}')
/** The same without a toast: the user can write a summary even if this fails, or has already seen that it fails. */
export const readForSummary = whole.post<OfMeeting, MeetingRecord>('/dizev/sop/v2/detail/{sopId}', { toast: 'none' })
/** The record of the meeting about a table's visit. Null: there was no meeting. */
export const fetchSopDetailByEventIdApi = whole.get<OfEvent, MeetingRecord | null>('/dizev/sop/detail/by-eventId/{eventRecordId}')
export const fetchSummaryEditApi = whole.post<{ id: string, summary: string }, null>('/dizev/sop/summary/edit', { inTurn: true })

/** A fact from the recording that differs from the customer book. */
export interface PortraitChange { fieldId: string, fieldName: string, valueId: string, oldFieldValue?: string, newFieldValue: string }
export type Correction = Pick<PortraitChange, 'fieldName' | 'fieldId' | 'valueId'> & { fieldValue: string }
export const fetchSopNeedFieldApi = whole.get<OfMeeting, PortraitChange[]>('/dizev/sop/sop-need-field')
/** True until somebody has chosen to ignore these changes. */
export const fetchSopPopIgnoredApi = whole.get<OfMeeting, boolean>('/dizev/sop/sop-pop-ignored')
export const fetchSopAIgnoredApi = whole.put<OfMeeting, null>('/dizev/sop/sop-a-ignored?sopId={sopId}')
export const fetchSopACorrectionApi = whole.post<OfMeeting & { fields: Correction[] }, null>('/dizev/sop/sop-a-correction')

export interface MeetingSound { fileUrl?: string, transcriptList?: Omit<Sentence, 'role'>[], duration?: number }
export const fetchSopAudioDetailApi = get<OfMeeting, MeetingSound>('/dizev/sop/sop-audio-detail')

// ── The reception that the meeting is about ─────────────────────────────────

interface OfVisit { visitId: string }

export const fetchDizevSopDetailV3Api = whole.post<OfVisit & { trace: 'dizev' }, { hasVideo?: number }>('/dizev/sop/v3/detail/{visitId}?trace=dizev')
export const fetchDizevSopDetailApi = whole.post<OfVisit & { trace: 'dizev', userId?: string }, { hasVideo?: number }>('/dizev/sop/detail/{visitId}?trace=dizev')
export const fetchAudioDetailApi = voice.whole.get<OfVisit, { audios?: { id: string, hasVideo: number }[] }>('/visit/audios/{visitId}')

/** A figure of this customer, compared with similar customers. */
export interface Comparison {
  scoringType: number
  score?: number | string | null
  compareDiff?: number | string | null
  rise?: boolean | null
}
/** `type`: 1 this reception, 2 all receptions of the customer. */
export const fetchServiceScoreCompareApi = voice.post<OfVisit & { customerId: DizevId, type: 1 | 2 }, Comparison[]>('/visit-score/card/mom-info')

/** A point of the standard script that the consultant explained. */
export interface ToldPoint {
  id: string
  rhetoricContext: string
  /** How long it was explained, in ms. */
  rhetoricComparisonProofTime?: number
  children?: { rhetoricContext: string }[]
  customerFeedBack?: string
  hasVideo?: number
}
export const fetchGetRhetoricComparisonFeedbackByVisitIdApi = voice.get<OfVisit, ToldPoint[]>('/standard/rhetoric/rhetoric-comparison-feedback-by-visitId')

export interface CameraClip { videoUrl: string, isHls?: boolean, location: string }
export interface ToldLine { text: string, beginTime: number, endTime: number, consultantTraces?: CameraClip[] }
/** 1 badly, 2 without spirit, 3 perfectly. */
export type Rating = 1 | 2 | 3
export interface ToldStretch {
  id: string
  evaluate?: Rating
  beginTime: number
  endTime: number
  haveVideo?: boolean
  transcript?: ToldLine[]
}
export const fetchGetRhetoricComparisonCutApi = voice.post<OfVisit & { rhetoricId: string }, { detail?: { audioId: string, url: string, data?: ToldStretch[] }[] }>('/standard/rhetoric/rhetoric-comparison/cut')
/** Rates how the consultant explained a passage. A later rating replaces the earlier one. */
export const fetchSopEvaluateApi = whole.post<OfMeeting & { comparisonProofId: string, evaluate: Rating }, null>('/dizev/sop/evaluate')

// ── What supports an answer ─────────────────────────────────────────────────

export interface DugField extends TableField {
  /** Contains 2 if the model gave the answer. */
  tags?: number[]
  /** 0: the model must not analyse this field. */
  aiAnalysis?: number
  knowledgeSearch?: number
  internetSearch?: number
  /** 1: the user cannot search for more about this field. */
  bizSource?: number
}
export interface DugClass { className: string, fieldList: DugField[] }
export interface DugTable { visitId?: string, audioIds?: string[], classList?: DugClass[] }
export const fetchSOPCompleteTableWithOtherApi = get<{ customerId: DizevId }, DugTable>('/app/dizev/v2/tavo/sop/complete-table')
/** The same at its old address, for older versions of the app. */
export const fetchSOPCompleteTableApi = get<{ customerId: DizevId }, DugTable>('/app/dizev/tavo/sop/complete-table')

/** `reset`: search again, instead of returning the last result. */
interface Search extends OfMeeting { tagName: string, tagValue: string, reset: boolean }
interface FieldSearch extends Search, OfVisit { fieldId: string }
export interface KnowledgeEntry { title: string, content: string }
export interface WebPage { title: string, content: string, logoUrl?: string, logoName?: string, titleUrl?: string }

export const fetchDeeplyExploreApi = post<Search, string>('/dizev/sop/deeplyExplore')
export const dizevTagKnowledgeSearch = post<FieldSearch, KnowledgeEntry[]>('/dizev/tag/knowledge/search')
export const dizevTagIinternetSearch = post<FieldSearch, WebPage[]>('/dizev/tag/internet/search')
/** These two search for everything that was spoken about in a meeting. */
export const dizevSopKnowledgeExplore = post<OfMeeting, KnowledgeEntry[]>('/dizev/sop/knowledge/Explore')
export const dizevSopInternetSearch = post<OfMeeting, WebPage[]>('/dizev/sop/internet/search')
export const customerDeepExcavation = service(services.CUSTOMER).post<OfMeeting & { customerId: DizevId, fieldId: string, tagName: string, valueStructs: { value: string }[], size: number, page: number, reset: boolean }, PageOf<CustomerRow>>('/customer/deep/excavation')

// ── Where links lead ────────────────────────────────────────────────────────

/** "request": the page to open is in the answer of the request at `url`. */
export interface Jump { action?: 'open' | 'request' | (string & {}), target?: { url?: string, p?: Record<string, unknown> } }
export const getImUrlApi = post<{ customerId: string, type: 0, fieldId?: string }, Jump>('/app/dizev/tavo/im/query')
