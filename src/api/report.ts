import type { Picture } from './account'
import type { PageOf } from './page'
import type { Consultant, HitReference, SpeechTag } from './visit'
import type { VisitCard } from './visitList'
import { service } from './endpoint'
import { services } from './services'

// ── A consultant's daily report ─────────────────────────────────────────────

/** `rate` is in percent. `hasAbnormal`: it misses its target. */
export interface Rate { rate: number, hasAbnormal: boolean }

export interface ReportVisit {
  visitInfo: {
    id: string
    visitTime: string
    /** 2: the recording has been analysed. */
    analyzeStatus: number
    /** The consultant has approved the visit in this report. */
    ifAssist: boolean
    /** Which visit of the customer it is, from 31. */
    cusStatus: number
    minorSaleUsers?: Pick<Consultant, 'id'>[]
    audioCount?: number
    warnCount?: number
  }
  customerInfo: { name: string, phone: string, avatar?: Picture, gender?: number }
  exInfo: { bindAudioCount: number, speech?: Rate, demand?: Rate }
}

export interface DailyReport {
  baseVisitCount: number
  firstVisitCount: number
  firstNoBindAudioCount: number
  twoVisitCount: number
  twoNoBindAudioCount: number
  visitDetailInfos: ReportVisit[]
  /** Visits that have no recording and are not marked as special. */
  noDealVisitCount: number
  riskCount: number
  speech: Rate
  demand: Rate
}

/** `supplier` "FTR": the badge is the maker's own. */
export interface UploadCount { visitCount: number, audioNoUpCount: number, supplier: string }
export interface ReportPeriod { startTime: string, endTime: string }
/** `ifDeal`: everything in it is done. */
export interface Completion { reportId: string, startStr: string, endStr: string, ifDeal: boolean }

interface OfReport { reportId: string }
interface OfVisit { visitId: string }

const { get, post, whole } = service(services.DEFAULT)
/** The id is sent in the path and in the query. */
const ofReport = <Out>(path: string) => get<OfReport, Out>(`${path}/{reportId}`)
const ofVisit = <Out>(path: string) => get<OfVisit, Out>(`${path}/{visitId}`)

export const getReportDetail = ofReport<DailyReport | null>('/app/report/report-info')
export const getAudioAmount = ofReport<UploadCount | null>('/app/report/no-up-audio-count')
export const getVisitTime = ofReport<ReportPeriod | null>('/app/report/get-report-info')
export const readReport = ofReport<null>('/app/report/has-read')
/** Whether something is left to do in one of the last seven reports. */
export const getReportFinishStatus = ofReport<boolean>('/app/report/before-7-small-red')
export const getReportFinishInfo = ofReport<Completion[] | null>('/app/report/before-7-info')
export const approveToVisit = whole.put<OfVisit & OfReport, null>('/app/report/assist-visit')
/** Asks the maker's staff to look after recordings that do not arrive. */
export const reportNoAudio = whole.get<undefined, null>('/app/report/audio-no-upload')

/** The visits of a report that have no recording and are not marked as special. */
export const reportPage = post<OfReport & { page: number, size: number, visitSpecial: 0, hasAudio: false }, PageOf<VisitCard>>('/app/visit/report/page')
/** How many visits have not been approved. */
export const reportNoAssist = get<OfReport, number>('/app/report/report-no-assist')

// ── What the analysis found in a report's visits, and what it missed ────────

/** `execRate` from 0 to 1. */
export interface SpeechModel { modelName: string, speech: { speechId: string, speechName: string, execRate: number }[] }
export interface DemandPoint { speechId: string, speechName: string, hasSelected: boolean }
export interface TagDimension { dimensionId: string, dimensionName: string, speechInfos?: { speechId: string, speechName: string }[] }
export interface MissedPoint { modelId: string, dimensionId: string, speechId: string, speechName: string }
/** A risk, and where it came up. */
export type RiskGroup = SpeechTag

export const getReportSpeech = ofVisit<SpeechModel[] | null>('/app/report/visit-to-dimension')
export const getReportDemand = ofVisit<DemandPoint[] | null>('/app/report/visit-to-demand')
export const getReportPortrait = ofVisit<TagDimension[] | null>('/app/report/portrait-tag')
export const getReportWarn = ofVisit<RiskGroup[] | null>('/app/report/visit-to-risk')
export const getReportAllWarn = ofReport<RiskGroup[] | null>('/app/report/sale-risk-info')
export const getNoSelectSpeech = get<OfVisit, MissedPoint[] | null>('/app/report/no-select-marketing-visit')
export const getNoSelectDemand = get<OfVisit, MissedPoint[] | null>('/app/report/no-select-demand-visit')

/** 1 needs, 2 sales talk, 3 the customer's labels. */
export type FigureType = '1' | '2' | '3'
interface Missed extends OfVisit { feedbackType: FigureType, feedbackInfo: MissedPoint[], feedbackContent: string }
export const feedbackSpeech = whole.put<Missed, null>('/app/report/feed-back')
export const feedbackPortrait = whole.put<Missed, null>('/app/report/portrait-feed-back')

/** The points behind one figure of a visit, with its recordings. */
export interface PointRecord {
  visitId: string
  /** In percent; labels have none. */
  demandRate?: number
  visitDemands?: (MissedPoint & { hasSelected: boolean, matches?: HitReference[] })[]
  audios?: { id: string, name?: string, fileId: Picture }[]
}

export const reportToVisit = get<Partial<OfVisit & OfReport> & { type: string }, VisitCard[] | null>('/app/report/report-to-visit')
export const demandVisit = get<OfVisit, PointRecord>('/app/report/demand-visit')
export const marketingVisit = get<OfVisit, PointRecord>('/app/report/marketing-visit')
export const portraitVisit = get<OfVisit, PointRecord>('/app/report/portrait-visit')

// ── The managers' daily report ──────────────────────────────────────────────

export interface SpecialGuest {
  visitInfo: { id: string, visitTime: string, cusStatus: number, specialReason?: string, majorSaleUser?: { avatar?: Picture } }
  customerInfo: ReportVisit['customerInfo']
}

/** In the fields that end in `Unit`, 1 means that the figure has fallen since the week before; otherwise it has risen. */
export interface AudioCover {
  firstVisitCount?: number
  firstAudioCoverRate?: number
  hasFirstAbnormal?: boolean
  firstLastWeekUnit?: number
  firstLastWeekUp?: number
  twoVisitCount?: number
  twoAudioCoverRate?: number
  hasTwoAbnormal?: boolean
  twoLastWeekUnit?: number
  twoLastWeekUp?: number
  /** Consultants who received customers and recorded none of them. */
  userApps?: Consultant[]
}

export interface SaleProgress {
  /** The consultant's own daily report. */
  reportId: string
  hasRead: number
  user: Consultant
  noDealVisitCount?: number
  noDealCusCount?: number
  /** For how many days in a row something was left undone. */
  noDealDay?: number
}

export interface ManagerReport {
  visitCus?: { visitCusCount?: number, normalVisitCusCount?: number, specialVisitCusCount?: number, visitInfos?: SpecialGuest[] }
  audioCover?: AudioCover
  saleCompleteInfos?: SaleProgress[]
}

/** The sections of a report that the user wants to see. `ifFirst`: the user has not been asked yet. */
export interface Preference { select?: string[], ifFirst?: boolean }

export const reportInfoMange = get<{ id: string }, ManagerReport | null>('/app/report/report-info-mange/{id}')
export const getPreferenceConfig = get<undefined, Preference | null>('/app/report/get-preference-config')
export const preferenceConfig = whole.put<{ configKey: string[] }, null>('/app/report/preference-config')
export const onePrompt = whole.post<OfReport & { userIds: string[] }, null>('/app/report/mange/one-prompt')
export const onePromptVisit = whole.post<OfReport & { saleReportId: string }, null>('/app/report/mange/one-prompt-visit')
