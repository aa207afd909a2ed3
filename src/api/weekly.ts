import type { UserRecord } from './account'
import type { PageOf } from './page'
import type { Preference } from './report'
import { service } from './endpoint'
import { services } from './services'

/** The weekly report of a project. For the requests to "/out/", the link to the report is enough; they need no login. */

export interface WeeklyHead {
  estateName: string
  startTimeStr: string
  endTimeStr: string
  /** It has been sent to the managers, or will be at a time set. */
  operateIfPush: boolean
}

/** A remark on a card of the report. `reportType` is the position of the card, counted from 1. */
export interface Remark { reportType: number, remark: string, userId?: string }

type Face = Pick<UserRecord, 'id' | 'name' | 'gender' | 'avatar'>

export interface VisitFigures { allVisitCount: number, bindAudioCount: number, unbindAudioCount: number, unbindAudioCountIsSpecial: number }

export interface WeeklyVisit {
  visit: { id: string, visitTime: string, visitSpecial: boolean, specialReason?: string }
  customer: { name: string, phone: string, cusStatus: number, gender?: number, avatar?: UserRecord['avatar'] }
}

/** Rates and their changes since the week before, in percent. */
export interface AudioFigures {
  firstVisitCount: number
  firstBindAudioVisitCount: number
  firstUnbindAudioVisitCount: number
  twoVisitCount: number
  twoBindAudioVisitCount: number
  firstAudioCoverRate: number
  ifFirstRed: boolean
  firstIfUp: boolean
  firstAudioCoverUpRate: number
  twoAudioCoverRate: number
  ifTwoRed: boolean
  twoIfUp: boolean
  twoAudioCoverUpRate: number
}

export interface SpeechOverview {
  firstBindAudioVisitCount: number
  speechRate: number
  speechUpRate: number
  ifRed: boolean
  ifUp: boolean
  rateInfos?: { user: Face, rate: number, upRate: number, ifUp: boolean }[]
}

interface Named { speechId: string, speechName: string }
export interface PointRate extends Named { speechRate: number }

/** `hasStudyTask`: there is something to study for it. */
interface PointOfAll extends Named { rate: number, hasStudyTask?: boolean, speechInfos?: { user: Face, speechRate: number }[] }
type Marked = Named & { rate: number, ifRed: boolean }
export interface WeakSpeech { lowSpeechInfos?: Marked[], speechInfos?: PointOfAll[] }
export interface RevisitSpeech { nbSpeechInfos?: Marked[], speechInfos?: PointOfAll[], bindAudioTwoVisitCount?: number }
export interface WeakDemand {
  lowDemandInfos?: (PointRate & { ifRed: boolean })[]
  demandInfos?: (PointRate & { hasStudyTask?: boolean, demandInfos?: { user: Face, demandRate: number }[] })[]
}

interface DemandOf { user: Face, demandRate: number, ifUpOrDownRate: number, ifUp: boolean }
export interface DemandOverview {
  firstAverageDemandRate: number
  firstDemandRate: number
  firstIfUp: boolean
  ifFirstRed: boolean
  cusAverageDemandRate: number
  cusDemandRate: number
  cusIfUp: boolean
  firstDemandInfoDetails?: DemandOf[]
  cusDemandInfoDetails?: DemandOf[]
}

/** What a consultant left undone in the daily reports of the week; `reportId` names the newest. */
export interface Unfinished { reportId: string, user: Face, noDealVisitCount?: number, noDealCusCount?: number }

/** Now, or at a time ("HH:mm:00") of today (1) or tomorrow (2). */
export interface PushTime { hasImmediatelyPush: boolean, pushTime?: string, pushDay?: 1 | 2 }

interface OfReport { reportId: string }
type Paged = OfReport & { page: number, size: number }

const { get, whole } = service(services.DEFAULT)

export const getNameApi = get<OfReport, WeeklyHead>('/out/data-and-estate-name')
export const getInterpretApi = get<OfReport, Remark[] | null>('/out/interpret')

export const getVisitinfoCardApi = get<OfReport, VisitFigures>('/out/visit-cus-page')
export const getVisitCardListApi = get<Paged, PageOf<WeeklyVisit>>('/out/visit-special-cus-page')
export const getAudioCardInfoApi = get<OfReport, AudioFigures>('/out/visit-bind-audio-page')
export const getAudioCardListApi = get<Paged, PageOf<WeeklyVisit>>('/out/visit-unbind-audio-page')
export const getSpeechFirstCardApi = get<OfReport, SpeechOverview>('/out/first-visit-speech-one-page')
export const getSpeechSecondCardApi = get<OfReport, { lowSpeechName?: string, speechInfos?: PointRate[] }>('/out/first-visit-speech-two-page')
export const getSpeechThirdCardApi = get<OfReport, WeakSpeech>('/out/first-visit-speech-three-page')
export const getRevisitCardApi = get<OfReport, RevisitSpeech>('/out/two-visit-speech-page')
export const getDemandFirstCardApi = get<OfReport, DemandOverview>('/out/first-visit-demand-one-page')
export const getDemandSecondCardApi = get<OfReport, PointRate[] | null>('/out/first-visit-demand-two-page')
export const getDemandThirdCardApi = get<OfReport, WeakDemand>('/out/first-visit-demand-three-page')
export const getConsultCardApi = get<OfReport, Unfinished[] | null>('/out/mange-sale')

// ── For those who manage the project ────────────────────────────────────────

export const saveInterpretApi = whole.post<OfReport & Remark, null>('/app/report/save/interpret')
export const pushReportApi = whole.post<OfReport & PushTime, null>('/app/report/week/push')
export const getPerferApi = get<undefined, Preference | null>('/app/report/mange/get-preference-config')
export const perferApi = whole.put<{ configKey: string[] }, null>('/app/report/mange/preference-config')

/** Reminds a consultant of the visits left undone. */
export const oneRemindApi = whole.post<OfReport & { userId: string }, null>('/app/report/week/incomplete/remind')
/** Reminds the consultant of a visit without a recording. Without `visitId`, the consultants of all such visits are reminded. */
export const audioPushApi = whole.post<OfReport & { visitId?: string }, null>('/app/visit/unbind/audio/push')
/** `speechRate`: how often the consultant mentioned the talk point, in percent. */
export const studyJobApi = whole.post<OfReport & { speechId: string, detailList: { userId: string, speechRate: number }[] }, null>('/app/essay/essay/study/job')
