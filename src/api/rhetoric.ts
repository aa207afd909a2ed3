import type { Picture } from './account'
import type { PageOf } from './page'
import type { Writer } from './recording'
import { service } from './endpoint'
import { services } from './services'

/** A script collects the team's best wording, under titles of two levels. */
export interface ScriptRow {
  id: string
  rhetoricInfoName: string
  /** How much of it the user has read, in percent. */
  readRate?: number
  lastUpdateTime: string
  rhetoricInfoLookCount: number
}

export interface Learner { id: string, saleName: string, saleAvatar?: Picture, learnMinute: number, lookCount: number, readRate: number }

export interface ScriptTitle { id: string, rhetoricContext: string, children?: ScriptTitle[] }

/** A line of a script. The lines are one flat list; `rhetoricParentId` makes it a tree. */
export interface ScriptLine {
  id: string
  /** "0" or empty at the top. */
  rhetoricParentId: string
  /** 1 title, 2 subtitle, 30 a description of what follows, 0 what is said. */
  rhetoricLevel: number
  rhetoricContext: string
  /** 1: a key paragraph. */
  focal?: number
  commentCount?: number
  contextMp3File?: string
  /** Its place in the list, from 0. */
  rhetoricRank: number
  /** 1 used most, 2 led to most deals, 3 used by the best consultants. */
  rhetoricContextTags?: number[]
  userAvatar?: { name?: string }
  createTime?: string
  lastUpdateTime?: string
  /** The recording that it was cut from; "0" for none. */
  rhetoricAudioId?: string
  rhetoricAudioFromName?: string
}

export interface Script {
  rhetoricInfoName: string
  createTime: string
  lastUpdateTime: string
  rhetoricInfoLookCount: number
  tenantId: string
  estateId: string
  rhetoricInfoCreateByUser?: Writer
  rhetoricInfoUpdateByUser?: Writer[]
  contexts?: ScriptLine[]
}

export interface ScriptComment {
  id: string
  comment: string
  createTime: string
  /** The user's own. */
  ifOwner?: boolean
  ifAnon?: boolean
  userName?: string
  userAvatar?: Picture
}

/** `click` 1: the user finds it good, -1: bad. */
export interface LineMarks { click: number, good: number, bad: number }

interface OfLine { infoId: string, rhetoricContextId: string }

const { get, post, del } = service(services.DEFAULT)
const quiet = { toast: 'none' } as const

export const standardRhetoricRhetoricPageInfo = get<{ page: number, size: number }, PageOf<ScriptRow>>('/app/standard/rhetoric/rhetoric-page-info')
export const standardRhetoricRankList = get<{ page: number, size: number }, Learner[]>('/app/standard/rhetoric/rank-list')

/** Viewers without a login can use it too, with the `token` of their link. Without `tags`, the server returns the whole script. */
export const outStandardRhetoricContext = post<{ id: string, tags: string[], userId?: string, token?: string }, Script>('/out/standard-rhetoric-context')
export const getComments = get<{ contextId: string, userId: string, token?: string }, ScriptComment[]>('/out/standard/rhetoric/comments')

// ── Reading ─────────────────────────────────────────────────────────────────

export const upReadRate = get<{ infoId: string, rate: number }, null>('/standard/rhetoric/up-read-rate')
export const rhetoricRead = post<{ rhetoricInfoId: string, rhetoricContextId: string }, null>('/standard/rhetoric/read', quiet)
/** The line at which the user stopped reading. */
export const rhetoricReadPosition = get<{ rhetoricInfoId: string }, { rhetoricContextId?: string }>('/standard/rhetoric/read/position', quiet)
/** Whether the user may listen to the lines of a script. */
export const audioPlay = get<{ id: string }, boolean>('/standard/rhetoric/audio-play?infoId={id}', quiet)

// ── Comments and marks ──────────────────────────────────────────────────────

/** `ifAnon` 1: colleagues don't see who wrote it. */
export const addComment = post<{ contextId: string, comment: string, ifAnon: 0 | 1 }, null>('/standard/rhetoric/add-comment')
export const deleteComment = del<{ id: string }, null>('/standard/rhetoric/comments?id={id}')
export const feedbackInfo = post<OfLine, LineMarks>('/app/standard/rhetoric/feedback/info')
export const feedbackGood = post<OfLine, null>('/app/standard/rhetoric/feedback/good')
export const feedbackBad = post<OfLine, null>('/app/standard/rhetoric/feedback/bad')

// ── Adding a passage of a recording ─────────────────────────────────────────

export const standardRhetoricInfo = get<undefined, { id: string, rhetoricInfoName: string }[]>('/app/standard/rhetoric/rhetoric-info')
export const standardRhetoricContextTitle = get<{ id: string }, ScriptTitle[]>('/app/standard/rhetoric/rhetoric-context-title')
export const standardRhetoricAddContext = post<{
  infoId: string
  titleId: string
  audioId?: string
  beginTime?: number
  endTime?: number
  rhetoricContext: string
}, null>('/app/standard/rhetoric/add-context')
