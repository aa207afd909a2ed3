import type { Picture } from './account'
import type { Sentence } from './audio'
import type { PageOf } from './page'
import type { UserPick } from './recording'
import { service } from './endpoint'
import { services } from './services'

/** A part of a recording that the user or a colleague has shared. */
export interface ShareCase {
  caseShareRecordId: string
  audioId: string
  audioName: string
  /** Whose reception was recorded. */
  userName: string
  userHeadUrl?: Picture
  startTime: string
  /** Length of the stretch in milliseconds. */
  shareCaseTime: number
  remark: string
  createTime: string
  browseNum: number
  receiveNum: number
  shareUserName: string
  /** Whether the user has opened what was shared with them. */
  hasRead?: boolean
}

/** What a viewer without a login can see of a share. */
export type OutsideShare = Omit<ShareCase, 'audioId' | 'audioName' | 'userHeadUrl' | 'hasRead'>

/** 2: the stretch has been cut out and can be played. */
export interface Clip { status: number, fileId?: Picture }

/** What a player can show of a shared stretch before its sound is loaded; `duration` in ms. */
export interface AudioMeta { name: string, duration: number, type: string }

export interface Viewer { id: string, name: string, avatar?: Picture, num: number }

/** 1 opened, 2 listened. */
type EventType = 1 | 2

interface OfCase { caseShareRecordId: string }
/** The outside token: the server lets it open this one share, until it expires. */
interface Outside extends OfCase { token: string }

const { get, post } = service(services.DEFAULT)

export const shareCaseSave = post<{ audioId: string, remark: string, beginTime: number, endTime: number }, string>('/share/case/save')
export const shareCaseUser = post<OfCase & { toUserIds: string[] }, null>('/share/case/user')
export const shareCaseInfo = get<OfCase, { shareInfo: ShareCase, transcriptList: Sentence[] }>('/share/case/info')
export const shareCaseRecord = get<OfCase & { type: EventType }, null>('/share/case/record')
export const audioRecord = service(services.DEFAULT).whole.get<{ audioId: string, type: EventType }, null>('/audio/record')

export const appShareCasePage = post<{ page: number, size: number, type: number }, PageOf<ShareCase>>('/app/share/case/page')
export const appShareCaseStatistics = get<undefined, { myShareNum: number, shareMyNum: number }>('/app/share/case/statistics')
export const appShareCaseStatisticNum = post<OfCase & { type: number, hasStaff?: 1 }, { saleUserList?: Viewer[], shareCaseInfoList?: Viewer[] }>('/app/share/case/statistic/num')
export const appShareCaseRead = get<OfCase, null>('/app/share/case/read')
/** The app asks again until the stretch is ready, so a failure needs no toast. */
export const appShareCaseCut = get<OfCase, Clip>('/app/share/case/cut', { toast: 'none' })
export const appShareCaseAudioMeta = get<OfCase, AudioMeta>('/app/share/case/audio/meta')

export const organizationUserInfoList = post<{ userName: string }, UserPick[]>('/organization/user/Info/list')

// ── For viewers without a login ─────────────────────────────────────────────

/** Returns a token only if the user may open the share. */
export const outShareCaseToken = get<OfCase, string>('/out/share/case/token')
export const outShareCaseFindToken = get<{ token: string }, { id: string, audioId: string, tenantId: string, estateId: string }>('/out/share/case/find/token')
export const outShareCaseInfo = get<Outside & { macId: string }, { shareInfo: OutsideShare, userHeadUrl?: Picture, transcriptList: Sentence[] }>('/out/share/case/info')
export const outShareCaseRecord = get<Outside & { type: EventType, macId: string }, null>('/out/share/case/record')
export const outShareCaseCut = get<Outside, Clip>('/out/share/case/cut', { toast: 'none' })
export const outShareAudioMeta = get<Outside, AudioMeta>('/out/share/audio/meta', { toast: 'none' })
/** The address where a player gets the sound that a token is for. It is not an endpoint. */
export const OUT_AUDIO_STREAM = `${services.DEFAULT}/out/audio/stream`
/** A whole recording, by a link that another system made. */
export const openApiPageAudioInfo = get<{ audioId: string, token: string }, { shareInfo: Pick<ShareCase, 'userName' | 'shareCaseTime'>, userHeadUrl?: Picture, fileUrl: Picture, transcriptList: Sentence[] }>('/open-api/page/audio-info')
export const wechatSign = service(services.DEFAULT).whole.get<{ url: string }, { tencentAppId: string }>('/out/wechat/sign', { toast: 'none' })

/** "/shorturl" is in the path twice, because the service has the same name. That is right. */
export const createSortLinkApi = service(services.SHORTLINK).post<{ url: string, appId: 'ipellow' }, { shortUrl: string }>('/shorturl/create')
