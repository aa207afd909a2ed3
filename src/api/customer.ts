import type { Picture } from './account'
import type { Todo } from './customerDetail'
import type { PageOf } from './page'
import type { Condition, ConditionField, Conditions } from '@/utils/conditions'
import { service } from './endpoint'
import { services } from './services'

/** A customer as the lists show them. Scores are -1 where there is none. */
export interface CustomerRow {
  id: string
  cusName: string
  cusPhone: string
  avatar?: Picture
  gender: number
  customerStatus?: 'IN_SERVICE' | 'IN_SYNC' | ''
  serviceScore?: number
  consultantName?: string
  /** 0: marked invalid. */
  valid: number
  /** A letter: how much the customer wants to buy, as the consultant judges it. */
  intentLevel?: string
  /** The same, as the model judges it. */
  aiIntentLevel?: string
  /** 1: the two levels differ. */
  intentLevelStatus?: number
  dealStatus?: number
  hasVisit?: boolean
  visitStatus?: number
  /** The customer has bought: the list no longer shows facts about the last visit. */
  calcuDealStatus?: boolean
  tempEvent?: { newEventTime?: number | string }
  lastVisit?: { visitDuration: number, serviceScore: number }
  tags?: { tagName: string, tagValue: string }[]
  todos?: Todo[]
  /** 1: the user follows them. */
  focus: number
  isShare?: boolean
  collaborateId?: string
  /** Whether the user may follow them, and mark them invalid. */
  isFocusBtn?: boolean
  isValidBtn?: boolean
}

export interface Group { id: string, groupName: string }
export interface GroupConfig { pinGroups: Group[], sideGroups: Group[], otherGroups: Group[] }
/** `rule` is the JSON text of its conditions. */
export interface GroupDetails extends Group { rule: string }

/** What the cells of a list show. `cardType` 0: of the customer, 1: of their portrait. */
export interface CardItem { cardType: number, cardValue: string, cardName: string, show: boolean }

export interface ConditionClass { classId: string, className: string, conditions: ConditionField[] }
export interface Consultant { id: string, name: string }

interface OfTemporaryGroup { tempCondition?: Conditions }
type ListQuery = OfTemporaryGroup & { page: number, size: number, groupId?: string, key?: string, type?: 'ALL' }

const { get, post, whole } = service(services.CUSTOMER)

export const customerGroup = get<undefined, GroupConfig>('/customer-group/config')
export const saveCustomerGroup = whole.post<{ pinGroupIds: string[], sideGroupIds: string[], otherGroupIds: string[] }, null>('/customer-group/config')
export const customerGroupCount = post<OfTemporaryGroup & { groupIds: string[] }, { groupCounts: Record<string, number> }>('/customer/group-count')
export const groupConditions = get<undefined, { conditions: ConditionField[] }>('/customer-group/conditions')
export const fetchConditionsByClassApi = get<undefined, ConditionClass[]>('/customer-group/conditions-by:class')
/** Whether the fields of a recent filter still exist. */
export const fetchCheckTempConditionsApi = whole.post<Condition[], boolean>('/customer-group/conditions/temp:check')
/** Returns the id of the group. */
export const saveGroupDetails = whole.post<{ id: string, groupName: string, rule: { conditions: Condition[] } }, string>('/customer-group/save')
export const getGroupDetails = get<{ id: string }, GroupDetails>('/customer-group/{id}')
export const delGroupDetails = whole.del<{ id: string }, null>('/customer-group/{id}')

export const getCardConfig = get<undefined, { cards: CardItem[] }>('/customer/list-page/config')
export const saveCardConfig = whole.post<{ cards: CardItem[] }, null>('/customer/list-page/config')
export const getCustomerList = post<ListQuery, PageOf<CustomerRow>>('/customer/list')
export const getCustomerOne = whole.get<{ id: string }, CustomerRow>('/customer/list/one')
/** Finds customers whose name or phone contains `key`: the user's own, and those shared with the user. */
export const customerListSearch = get<{ key: string, page: number, size: number }, PageOf<CustomerRow>>('/customer/search')

export const closeMeShareBtn = whole.get<undefined, boolean>('/customer-collaborate/show-me-share-btn')
export const closeMeShare = whole.put<{ type: number }, null>('/customer-collaborate/close-me-share')

export const getConsultant = get<undefined, Consultant[]>('/openapi/consultant/authorized-users')
