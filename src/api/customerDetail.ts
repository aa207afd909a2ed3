import type { Picture } from './account'
import type { PageOf } from './page'
import { service } from './endpoint'
import { services } from './services'

/** Each system knows the same customer by an id of its own; the compiler keeps them apart. */
type IdIn<System extends string> = string & { readonly of?: System }
/** In the customer book. */
export type TavoId = IdIn<'tavo'>
/** In the assessment system. */
export type DizevId = IdIn<'dizev'>
/** In the recordings system. */
export type ZeVovozId = IdIn<'zevovoz'>
/** In the sister app. */
export type ThirdId = IdIn<'third'>

/** A customer's ids in the systems that know them. */
export interface CustomerIds { dizev?: DizevId, voice?: ZeVovozId, third?: ThirdId }

interface OfCustomer { tavoId: TavoId }

export interface Todo {
  id: string
  /** The kind of reminder. `todoEnum` names the page for each kind. */
  linkCode: string
  /** 0 open, else handled. */
  status: number
  title?: string | null
  /** JSON text: `eventRecordId`, `visitId`, `customerId`. */
  params?: string
}

/** Something known about a customer. */
export interface PortraitTag {
  fieldId: string
  tagName: string
  tagValue: string
  remark?: string
  /** 2: given by the model. */
  tags: number[]
  hasComment: boolean
}
export interface PortraitClass { name: string, tags: PortraitTag[] }

export interface CustomerRecord {
  mappingList: { trace: string, bid: string }[]
  avatar?: Picture
  cusName: string
  cusPhone: string
  gender: number
  consultantName: string
  /** 1 to 5: the first to the fifth or a later visit. */
  visitStatus: number
  /** Of the last visit. */
  visitTime: string
  /** 1 to 3, 0 for none. */
  dealStatus: number
  serviceScore?: number
  /** How much the customer wants to buy, as a person has set it, A to E. `intentLevelStatus` 1: the model's level is different. */
  intentLevel?: string
  intentLevelStatus?: number
  /** `focus` 1: the user follows the customer. `valid` 1: the customer was not marked invalid. */
  focus: number
  valid: number
  isFocusBtn: boolean
  isValidBtn: boolean
  todoList: Todo[]
  todoCount: number
  tagClassList: PortraitClass[]
}

export interface VisitTime {
  id: string
  visitStartTime?: string
  visitCount: number
  /** 0 for a normal visit. */
  specialVisit: number
  duration?: string
  specialReason?: string
}

export interface Comment {
  id: string
  avatar?: Picture
  commentatorName: string
  commentTime?: string
  /** The field that the comment is about; missing if it is about the customer as a whole. */
  commentField?: string
  comments: string
}

export interface Memo {
  id: string
  memo: string
  /** Empty: no reminder. */
  reminderTime: string
  done: number
  /** 1 once the reminder has been sent. */
  push: number
  updateTime: string
}

/** One line of the description that consultants pass on. */
export interface CopyField { id: string, fieldCode: string, fieldName: string, fieldValue: string, hasShow: number }

export interface Change { trace: string, createTime: string, tagDesc: string }

const { get, post, whole } = service(services.CUSTOMER)
const voice = service(services.DEFAULT)

export const cusVisitInfo = get<OfCustomer & { token?: string }, CustomerRecord>('/customer/detail/{tavoId}', { toast: 'none' })
export const getTimeVisit = get<OfCustomer, VisitTime[]>('/visit/{tavoId}')
export const updateCustomerAvatar = whole.post<{ avatar: string, trace: 'customer-center', customerId: TavoId }, null>('/customer/customer/update', { changesCustomer: 'customerId' })
export const fetchSnapshotListApi = get<OfCustomer & { page: number, size: number }, PageOf<Change>>('/tagSnapshot/list')
/** What each source has recorded for a field. */
export const tagSnapshot = get<OfCustomer & { fieldId: string }, { tagValue: string, trace: string }[]>('/tag/detail')
/** The recording of the reception that is under way, as far as it has been uploaded. */
export const getSegmentAudio = voice.get<{ id: TavoId }, { fileUrl?: Picture }[]>('/app/customer/virtually/segment/audio', { toast: 'none' })
export const fetchCusAudiosApi = voice.whole.get<{ cusId: ZeVovozId }, { id: string }[]>('/app/visit/cus-bind-audio')
/** Returns the customer's id in the sister app. `oppId` is the id of their sales opportunity there. */
export const outCorvaneQueryCus = whole.get<{ oppId: ThirdId }, string>('/out/corvane/query-cus-by-opp', { toast: 'none' })

export const postFocus = post<OfCustomer & { follow: boolean }, null>('/customer/follow', { changesCustomer: 'tavoId' })
export const postValid = post<OfCustomer & { valid: boolean }, null>('/customer/mark', { changesCustomer: 'tavoId' })
export const getTodoList = get<OfCustomer, Todo[]>('/todo/by-customer')
export const postTodo = post<{ todoId: string }, null>('/todo/{todoId}/done')
export const fetchIgnoreTodoApi = whole.post<{ todoId: string }, null>('/todo/{todoId}/ignore', { pathValuesOnce: true })

export const getComment = get<OfCustomer, Comment[]>('/comment/list')
export const getCommentField = get<OfCustomer & { fieldId: string }, Comment[]>('/comment/field/list')
export const addComment = post<OfCustomer & { comments: string, targetId?: string, targetName?: string }, null>('/comment/add')

export const fetchMemoDetailApi = whole.get<OfCustomer, Memo | null>('/memo/detail/{tavoId}')
export const fetchMemoApi = whole.post<OfCustomer & { memo: string, reminderTime: string, id?: string }, null>('/memo', { changesCustomer: 'tavoId' })
/** Changes the memo, although it is a GET. */
export const fetchMemoDoneApi = whole.get<{ id: string }, null>('/memo/done/{id}')

export const settingCopyTag = get<OfCustomer, CopyField[]>('/pellow/setting/copy-tag')
/** Changes the field, although it is a GET. */
export const settingHiddenField = get<{ id: string, hasShow: number }, null>('/pellow/setting/hidden-field')
export const whiteSketchApi = whole.get<OfCustomer, { sketch: string }>('/customer/sketch')
export const reWhiteSketchApi = whole.post<OfCustomer, string | null>('/customer/sketch/generate')

// ── Who may do what ─────────────────────────────────────────────────────────

export const getUserAuthorityApi = whole.get<OfCustomer & { sourceType: string, linkToken?: string }, { authority: 'VIEW' | 'EDIT' | 'NONE', collaborateId?: string }>('/customer-collaborate/user-authority')
export const getConsultantInfoApi = whole.get<OfCustomer, { id: string, name: string }>('/customer/customer/{tavoId}/consultant-info')
export const postViewLogApi = whole.post<{ collaborateId: string, userType: 0, userKey: string }, null>('/customer-collaborate/view-log')
export const postApprovalInitiateApi = whole.post<{ collaborateId: string, authority: 'VIEW' | 'EDIT', comment?: string }, null>('/customer-collaborate/approval-initiate')
