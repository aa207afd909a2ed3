import type { Picture } from './account'
import type { Hit } from './audio'
import { service } from './endpoint'
import { services } from './services'

const { get, post, whole } = service(services.DEFAULT)

/** The recordings before and after this one; 0 where there is none. */
export const getAudioApi = get<{ audioId: string }, { pre: string | number, next: string | number }>('/audio/preNext')
export const editAudioApi = whole.post<{ id: string, hasValid: number | string, invalidReason: string }, null>('/audio/edit/valid')

// ── What the analysis found ─────────────────────────────────────────────────

export interface TalkPointHits { id: string, name: string, /** Missing or empty: nobody mentioned the talk point. */ hitItemList?: Hit[] }

/** The talk points of a model, in groups. */
export interface ModelHits {
  modelCategory: number
  modelId: string
  modelName: string
  modelVersion?: string
  child: { name: string, child: TalkPointHits[] }[]
}

export const nlpResultApi = get<{ id: string }, ModelHits[]>('/app/audio/nlp-result/{id}', { pathValuesOnce: true })

/** The passages on which an answer in a customer assessment is based, one entry for each recording. */
export interface AssessmentHits extends TalkPointHits { audioId: string, val: string, modelId: string }
export const getPortraitApi = get<{ valueId: string, bizId?: string, messageId?: string }, AssessmentHits[]>('/app/dizev/portrait')

// ── Remarks ─────────────────────────────────────────────────────────────────

export interface Writer { id: string, name: string, avatar?: Picture }

export interface RemarkThread {
  commentaryId: string
  /** 1: on the recording as a whole, 2: on a sentence. */
  type: 1 | 2
  text: string
  startTime: number
  endTime: number
  userInfo: Writer
}

export interface Remark {
  userInfo: Writer
  createTime: string
  toUserInfoList: Omit<Writer, 'avatar'>[]
  text: string
}

export interface NewRemark {
  /** Without a `commentaryId`, the remark opens a new thread. */
  commentaryText: Omit<RemarkThread, 'userInfo'> & { audioId: string }
  commentaryInfo: { toUserId: string, text: string }
}

/** A colleague who may be chosen. */
export interface UserPick { userId: string, userName: string, avatarFileId?: Picture }

export const commentaryTextList = get<{ audioId: string }, { commentaryList?: RemarkThread[], commentaryNum?: number }>('/commentary/text/list/{audioId}')
export const commentaryDetailInfo = get<{ commentaryId: string }, Remark[]>('/commentary/detail/info/{commentaryId}')
export const commentarySave = whole.post<NewRemark, null>('/commentary/save')
/** Who may be mentioned in a remark on the recording. */
export const commentaryUserAuthList = post<{ audioId: string, userName: string }, UserPick[]>('/commentary/user/auth/list')
/** All colleagues who may be mentioned. */
export const commentaryUserAuth = get<{ audioId: string }, UserPick[]>('/commentary/user/auth/{audioId}')
