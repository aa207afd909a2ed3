import type { Consultant } from './customer'
import type { Condition, ConditionField, FieldFormat } from '@/utils/conditions'
import { service } from './endpoint'
import { services } from './services'

/**
 * Whose customers a portrait shows. The server takes this only from the key, also for viewers without a login:
 * the other values prove nothing.
 */
export interface Authority { key: string, tenantId?: string, estateId?: string, currentUserId?: string }

export interface PortraitScope extends Authority {
  groupId?: string
  tempCondition: { groupIds?: string[], conditions?: Condition[] }
  /** 1: customers of whom a field is not known count too. */
  unknownSwitch: number
  startTime: string
  endTime: string
}

/** One field of the portrait, with the number of customers that its chart counts. */
export interface PortraitField { id: string, fieldCode: string, fieldName: string, fieldFormat: FieldFormat, count: number }

/** `rate` is in percent. A share without a `code` can't be used as a filter. */
export interface Share { code?: string, value: string, count: number, rate: number }

export interface Distribution extends Omit<PortraitField, 'id'> {
  contentBodyList: Share[]
  /** The answers that match no option of the field. */
  otherContentBody: Share | null
}

/** The cards in the user's order, including the hidden ones. */
export interface FieldSort { id: string, fieldName: string, hasShow: boolean }

const { get, post, whole } = service(services.CUSTOMER)
const open = { token: false } as const

export const getUnknownCache = get<undefined, number>('/common/portrait/unknown/get-cache', { toast: 'none' })
/** Changes the setting, although it is a GET. */
export const setUnknownCache = get<{ status: number }, null>('/common/portrait/unknown/cache', { inTurn: true })

export const getGroupSortFirst = post<Authority, boolean>('/out/group-sort/has-first', { toast: 'none' })
export const getGroupSortApiNew = get<undefined, FieldSort[]>('/customer/group-sort')
/** The same list, whatever the group. */
export const getGroupSortApi = get<{ groupId: string }, FieldSort[]>('/customer/group-sort/{groupId}', { pathValuesOnce: true })
export const updateGroupSortApi = whole.post<{ customGroupId: string, fieldSorts: FieldSort[] }, null>('/customer/group-sort/update')
export const updateSortShowApi = whole.post<{ id: string, hasShow: boolean }, null>('/customer/group-sort/show')
export const graphCommonlyUsed = whole.post<{ id: string, commonlyUsed: true }, null>('/out/graph/commonly-used')

/** The first `limit` fields are drawn, the others only counted. */
export const fetchGraphListApi = post<PortraitScope & { fromApp?: true }, { limit?: number, graphList: PortraitField[] }>('/out/graph/list', open)
export const fetchGraphApi = post<PortraitScope & Partial<PortraitField>, Distribution>('/out/graph', open)
export const graphIntellijClass = post<Authority & { fieldCode: string, fieldName: string, total: number, values: (Omit<Share, 'value'> & { name: string, value: number })[] }, { classes?: { name: string, count: number }[] }>('/out/graph/intellij-class', open)
/** The answers that match no option of the field, each as it was given. */
export const fetchGraphOther = post<PortraitScope & Partial<PortraitField>, Share[]>('/out/graph/other', open)
/** The conditions by which a portrait's customers can be filtered, and the consultants who look after them. */
export const fetchGroupConditionsWithoutAuthApi = post<Authority, { conditions: ConditionField[] }>('/out/conditions', open)
export const fetchConsultantWithoutAuthApi = post<Authority, Consultant[]>('/out/consultant/authorized-users', open)
/** Returns the address of the exported file. */
export const fetchGraphExportApi = post<PortraitScope & Partial<PortraitField>, string>('/out/graph/export')
