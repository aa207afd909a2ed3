import type { Picture } from './account'
import type { BadgeModel } from './device'
import type { ServiceStatus } from './visitManager'
import { service } from './endpoint'
import { services } from './services'

/** A consultant as the front desk sees them: free, or with a customer. */
export interface SaleCard extends Partial<Pick<BadgeModel, 'provider' | 'recordUploadPattern'>> {
  /** The id of the reception; empty if none is running. */
  id: string
  saleId: string
  saleName: string
  saleAvatar?: Picture
  status: ServiceStatus
  startVisitTime?: string
  /** Whether the badge can be reached. */
  online: boolean
}

interface Consultants {
  /** Consultants whose reception is being started or ended, or could not be started or ended. */
  receptionList: SaleCard[]
  inReception: SaleCard[]
  /** By the first letter of their names in Latin script; "#" for the rest. */
  free: Record<string, SaleCard[]>
}

export interface DeskOperation { id: string, startVisitTime?: string, endVisitTime?: string, saleName: string, saleAvatar?: Picture }
/** `time` names the day. */
export interface DeskDay { time: string, log: DeskOperation[] }

interface Switch { id: string, saleId: string, startVisitTime?: string, endVisitTime?: string }

const { get, whole } = service(services.DEFAULT)
/** The page shows the toast for a failure itself, if the user is still there. */
const silent = { toast: 'none', timeout: 27000 } as const

export const managerAuth = get<undefined, { isOpen: boolean, roles: string[], canVisit: boolean } | null>('/app/visit/manager/auth')
/** The console asks every 10 seconds, and then ignores its earlier request. So this one fails before that, or the user would never be told. */
export const consultantStatus = get<undefined, Consultants | null>('/app/visit/manager/consultant/status', { toast: 'none', timeout: 9000 })
export const receptionInfo = whole.get<{ id: string }, SaleCard | null>('/app/visit/manager/reception/info')
/** When the consultant's last reception ended; empty for none. */
export const managerLastVisitTime = whole.get<{ saleId: string }, string>('/app/visit/manager/lastVisitTime')
/** These two answer only when the badge has started or ended the recording, or has failed to. */
export const managerStart = whole.post<Switch, null>('/app/visit/manager/start', silent)
export const managerEnd = whole.post<Switch, null>('/app/visit/manager/end', silent)
export const fetchManagerLogApi = get<undefined, { logs: DeskDay[] } | null>('/app/visit/manager/log')

/** Ask a consultant to begin or end the recording by hand, or to reconnect the badge. */
export const fetchRemindOpenApi = whole.post<{ userId: string }, null>('/app/visit/manager/open/audio/mes')
export const fetchRemindCloseApi = whole.post<{ userId: string }, null>('/app/visit/manager/close/audio/mes')
export const fetchRemindReconnectApi = whole.post<{ userId: string }, null>('/app/visit/manager/reminder-reconnect')
