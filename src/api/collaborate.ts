import type { CustomerRow } from './customer'
import type { FocusPoints, ReachVisit, RiskPoint, ScoreCard, ScoredVisit } from './customerCards'
import type { Comment, CustomerRecord, DizevId, TavoId, VisitTime, ZeVovozId } from './customerDetail'
import { service } from './endpoint'
import { services } from './services'

export type CollaboratorRight = 'VIEW' | 'EDIT'

/** With whom, and by what link, a customer is shared. */
export interface ShareConfig {
  id: string
  /** 1: the link works. */
  linkSwitch: number
  /** Who may open it: 0 those it is shared with, 1 the project, 2 everybody. */
  linkVisibility: number | null
  /** In days. */
  linkExpire: number | null
  /** 1: there are collaborators. */
  status: number
}

export interface ProjectMember { id: string, name: string, avatar?: string, estateName?: string }
/** `id` is that of the membership, `userId` that of the colleague. */
export interface Collaborator extends ProjectMember { userId: string, authority: CollaboratorRight }
export interface Viewer { userKey: string, userName?: string, avatar?: string, count?: number }

interface OfCollaboration { collaborateId: string }

const { get, post, whole } = service(services.CUSTOMER)

export const getCollaborateConfigApi = get<{ sourceId: string, tavoId: TavoId }, ShareConfig>('/customer-collaborate/config')
export const postCollaborateConfigApi = whole.post<Omit<ShareConfig, 'status'>, null>('/customer-collaborate/config', { inTurn: true })
export const getCollaborateLinkApi = get<OfCollaboration, string>('/customer-collaborate/{collaborateId}/link', { pathValuesOnce: true })
export const viewLogList = get<OfCollaboration & { userType?: 0 }, { innerMembers?: Viewer[], outMembers?: Viewer[] }>('/customer-collaborate/{collaborateId}/view-log')

export const getProjectMemberApi = get<{ searchKey: string }, ProjectMember[]>('/customer-collaborate/project-member')
export const getMembersApi = get<OfCollaboration, Collaborator[]>('/customer-collaborate/members')
export const postMembersApi = whole.post<OfCollaboration & { comment: string, members: { userId: string, authority: CollaboratorRight }[] }, null>('/customer-collaborate/members')
export const putMembersApi = whole.put<{ id: string, authority: CollaboratorRight }, null>('/customer-collaborate/member')
export const deleteMembersApi = whole.del<{ id: string }, null>('/customer-collaborate/member/{id}', { pathValuesOnce: true })
export const deleteAllMembersApi = whole.del<OfCollaboration, null>('/customer-collaborate/{collaborateId}/member', { pathValuesOnce: true })

// ── For everybody who has a link, also without a login: its token decides what they see ──

/** `visibility` as in the share's settings. */
export interface LinkData {
  status: 'invalid' | 'valid' | 'expired'
  invalidReason?: string
  collaborateId: string
  visibility?: number
  tavoId: TavoId
  tenantId: string
  estateId: string
}

interface ByLink { token: string }

export const outValidateLink = get<ByLink, LinkData>('/out/validate-link/{token}')
export const collaborateBaseInfo = get<ByLink & OfCollaboration, { shareName?: string, lookCount?: number }>('/out/collaborate-base-info')
export const collaborateViewLog = post<OfCollaboration & { userType: 1, linkToken: string, userKey: string }, null>('/out/collaborate-view-log')
export const getOutCusInfoApi = get<ByLink & OfCollaboration, CustomerRow>('/out/collaborate-cus-info')
export const outCommentList = get<ByLink & OfCollaboration, Comment[]>('/out/comment/list', { toast: 'none' })
export const outCusVisitInfo = get<ByLink & OfCollaboration, CustomerRecord>('/out/customer/detail/{collaborateId}', { toast: 'none' })

const voice = service(services.DEFAULT)
export const outVisitScoreFindConfig = voice.get<ByLink & { customerId: ZeVovozId }, object[]>('/out/visit-score/find/config')
export const outSellingPointReachRecord = voice.get<ByLink & { customerId: ZeVovozId }, ScoredVisit[]>('/out/visit-score/card/selling-point-reach-record')
export const outVisitScoreCardInfo = voice.post<ByLink & Partial<ScoredVisit>, ScoreCard>('/out/visit-score/card/info')
/** The visits of the customer whom the link shows. */
export const memoToDo = voice.post<{ linkData: ByLink & { tavoId: TavoId } }, VisitTime[]>('/out/memo/to-do')

const dizev = service(services.DIZEV)
/** Without a login the server knows no current project, so these requests name the project of the link. */
type InProject = ByLink & Pick<LinkData, 'tenantId' | 'estateId'>
export const outFocusList = dizev.get<InProject & { customerId: DizevId }, FocusPoints>('/out/focus/tavo/list')
export const outPointList = dizev.get<InProject & { customerId: DizevId }, FocusPoints>('/out/focus/tavo/point/list')
export const outRiskList = dizev.get<InProject & { customerId: ZeVovozId }, { risk: { tags: RiskPoint[], match: number } }>('/out/risk/tavo/list')
export const outSellingPointReach = dizev.get<InProject & { customerId: ZeVovozId, excludeFirstVisit: boolean }, { show: boolean, points: ReachVisit[] }>('/out/app/dizev/tavo/customer/selling-point-reach')
