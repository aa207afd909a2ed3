import type { Picture } from './account'
import type { PageOf } from './page'
import { service } from './endpoint'
import { services } from './services'

export interface ShareCounts { shareNum: number, browseNum: number, receiveNum: number }

/** One of several customers who were received together. */
export interface GroupVisit extends ShareCounts {
  audioId: string
  visitId: string
  name: string
  phone: string
  /** The viewer may see the phone. */
  hasManageUser: boolean
  customerAvatar?: Picture
  gender: number
  user: { name: string }
  assistUserList: { name: string }[]
  status: number
}

/** A recording as the lists show it. */
export interface RecordingSummary extends ShareCounts {
  id: string
  startTime: string
  duration: number
  /** 1 valid, 0 invalid. */
  hasValid: number
  invalidReason: string
  /** See `audioStatus`. */
  status: number
  warnCount: number
  userHeadUrl?: Picture
  /** The consultants who received the customer; empty until the recording is bound to a visit. `hasMajor` 1: the main one. */
  userList?: { id: string, userHeadUrl?: Picture, hasMajor: number }[]
  visitId?: string
  customerName?: string
  customerPhone?: string
  customerAvatar?: Picture
  gender?: number
  hasBindVisitGroup: boolean
  visitCustomerList?: GroupVisit[]
}

/** An empty text or list asks for all. */
export interface RecordingFilter {
  fromDate: string
  toDate: string
  hasValid: string
  audioStatus: string
  warn: string | number
  visitGroup: string
  userList: string[]
  masterList: string[]
  deputyList: string[]
}

interface Paging { page: number, size: number }
interface ListQuery extends Paging, Partial<RecordingFilter> {
  status?: string
  hasAudio?: string
  searchKey?: string
  sortList?: { sortField: string, sortOrder: string }[]
}

const { post } = service(services.DEFAULT)

export const listApi = post<ListQuery, PageOf<RecordingSummary>>('/app/audio/page')
/** The recordings behind a figure of the statistics: `type` 9 is for all of them, 10 for the abnormal ones. */
export const boardAudio = post<Paging & { type?: string, userId?: string, teamIds?: string, startTime?: string, endTime?: string }, PageOf<RecordingSummary>>('/board/audio:page')
