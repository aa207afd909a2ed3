import type { Condition } from '@/utils/conditions'
import { service } from './endpoint'
import { services } from './services'

/** A shortcut at the top of the customer book: to a group, a page or one customer. */
export interface Entrance {
  id: string
  name: string
  type: 'GROUP' | 'PAGE' | 'CUSTOMER'
  /** The group's or the customer's id. */
  bizId?: string
  path: string
  /** A JSON text. */
  params?: string
  icon?: string
  count?: number
  dynamic?: boolean
  /** 1: leads to a fixed group, 2: to a group that can be renamed. */
  preset?: number
  source?: string
}

export type NewEntrance = Omit<Entrance, 'id' | 'count' | 'dynamic'> & {
  estateId: string
  /** The id of the entrance that exists already, for example a hidden one. */
  topUpId?: string
}

export interface PageConfig {
  pinTopUps: Entrance[]
  /** Listed in the sidebar, shown and hidden. */
  sideTopUps: Entrance[]
  otherTopUps: Entrance[]
  /** 1: in the order that the user has chosen, 2: sorted automatically. */
  sort: number
}

interface Rule { conditions: Condition[] }
interface EntranceKey { estateId: string, appTopUpId: string }

const { whole } = service(services.SAAS)

export const fetchPageConfigApi = whole.get<{ estateId: string }, PageConfig>('/app/page-config/config')
export const fetchPageConfigConfigApi = whole.post<{ estateId: string, pinTopUpIds: string[], sideTopUpIds: string[], otherTopUpIds: string[] }, null>('/app/page-config/config?estateId={estateId}')
export const fetchPageConfigSortApi = whole.post<{ estateId: string, sort: number }, null>('/app/page-config/config/sort')
export const fetchPageConfigTopUpSaveApi = whole.post<NewEntrance, null>('/app/page-config/top-up/save?estateId={estateId}')
/** Makes a group of the conditions, and an entrance to it. */
export const fetchPageConfigGroupSaveApi = whole.post<{ estateId: string, groupName: string, rule: Rule, path: string }, null>('/app/page-config/top-up/saveGroupAndTopUp?estateId={estateId}')
export const editPageConfigApi = whole.put<{ appTopUpId: string, name: string }, null>('/app/page-config/top-up/update:{appTopUpId}')
export const fetchPageConfigTopUpUpdateApi = whole.put<Entrance, null>('/app/page-config/top-up/update')
export const cancelConfigApi = whole.post<EntranceKey, null>('/app/page-config/top-up/cancel:{appTopUpId}?estateId={estateId}', { pathValuesOnce: true })
export const fetchPageConfigTopUpDeleteApi = whole.del<EntranceKey, null>('/app/page-config/top-up/delete:{appTopUpId}?estateId={estateId}')
/** Whether a page has an entrance, and whether that is hidden. */
export const fetchPageConfigStatusApi = whole.post<{ estateId: string, path: string }, { id: string, ifHidden: boolean } | null>('/app/page-config/config:pre')
/** Whether the user may make an entrance for these conditions. */
export const configTempStatusApi = whole.post<{ estateId: string, rule: Rule }, boolean>('/app/page-config/custom/config:pre')
/** Counts a tap. The page is blocked until the answer, so this fails after 10 seconds, not after the usual minute. */
export const clickConfigApi = whole.post<{ appTopUpId: string }, null>('/app/page-config/config/click:{appTopUpId}', { pathValuesOnce: true, timeout: 10000 })
