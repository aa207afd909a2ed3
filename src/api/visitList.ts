import type { Picture } from './account'
import type { Team } from './organization'
import type { PageOf } from './page'
import { service } from './endpoint'
import { services } from './services'

interface Somebody {
  id: string
  name: string
  phone: string
  gender: number
  customerAvatar?: Picture
  /** As the model judges it: "A" to "E". */
  intentLevelAi?: string
  /** 0 none, 1 认筹, 2 认购, 3 签约. */
  hasDeal: number
}

export interface VisitCard {
  customer: Somebody
  visit: {
    id: string
    visitTime: string
    /** 1: does not count as a normal visit. */
    visitSpecial: number
    /** Which visit of the customer it is, from 31. */
    cusStatus: number
    isShare?: boolean
    warnCount: number
    /** In hundredths; -1 for none. */
    serviceScore: number
    audioCount: number
    /** 0 waiting, 1 under way, 2 done, -1 failed; 11, 22 and -11 the same of the transcript. */
    analyzeStatus?: number
    /** How much of the talk was carried out, in percent. */
    compRate?: number
    /** Without a recording: 1 there is none, 2 it is awaited, 3 it is on its way. */
    waitSyncState?: number
    majorSaleUser?: { avatar?: Picture }
  }
}

export interface CustomerCard extends Somebody {
  lastVisitTime: string
  cusStatus: number
  isShare?: boolean
  visitCount: number
  /** The consultant's. */
  saleAvatar?: Picture
}

/** A recording in which the searched words were said. */
export interface RecordingText {
  id: string
  startTime: string
  duration: number
  userHeadUrl?: Picture
  /** The sentences that contain the searched words. */
  splitTextList: { text: string }[]
  /** The consultants of its visit. `hasMajor` 1: the main one. */
  userList?: { userHeadUrl?: Picture, hasMajor: number }[]
  visitId?: string
  customerName?: string
  customerPhone?: string
  customerGender?: number
  customerAvatar?: Picture
}

export interface TagGroup { typeId: string, typeName: string, valueList: { valueId: string, valueName: string }[] }

/** Filters by their names, as the filter bar keeps them. */
type Filtered = { page: number, size: number } & Record<string, unknown>

const { get, post } = service(services.DEFAULT)

export const visitList = post<Filtered, PageOf<VisitCard>>('/app/visit/page')
export const customerList = post<Filtered, PageOf<CustomerCard>>('/app/customer/page')
export const audioSplitText = post<Filtered, PageOf<RecordingText>>('/app/visit/audio-split-text')

/** A customer's normal visits, all or those that have no recording yet. `cusId` is the recordings service's. */
interface OfCustomer { cusId: string, page: number, size: number }
export const fetchUnbindVisitPageApi = get<OfCustomer, PageOf<VisitCard>>('/app/visit/unbind-visit-page')
export const fetchNoSpecialVisitPageApi = get<OfCustomer, PageOf<VisitCard>>('/app/visit/no-special-visit-page')

/** The visits behind a figure. */
export const boardVisit = post<Filtered, PageOf<VisitCard>>('/board/visit:page')
/** The customers behind a figure. */
export const customerRecord = post<Filtered, PageOf<CustomerCard>>('/board/customer/record:page')

/** Whose recordings the user may search. */
export const audioUserTeamList = get<undefined, Team[]>('/organization/audio/user/team/list')
export const portraitTree = get<{ includeDeleted: boolean }, TagGroup[]>('/portrait/simple/tree')

// ── Search for one word, in one kind of record ──────────────────────────────

interface Searched { searchKey: string, page: number, size: number }
export const searchVisit = get<Searched, PageOf<VisitCard>>('/app/search/visit/page')
export const searchCustomer = get<Searched, PageOf<CustomerCard>>('/app/search/customer/page')
export const searchVoice = get<Searched, PageOf<RecordingText>>('/app/search/audio/page')
