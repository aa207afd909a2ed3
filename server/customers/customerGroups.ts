import type { Me } from '../account/sessions'
import type { Customer } from './customers'
import type { Condition } from '@/utils/conditions'
import { addDays, toDay, toTimeRange } from '@/utils/day'
import { PinGroupEnum } from '@/utils/labels/customer'
import { isShared, memberOf } from './collaborations'
import { customerBookOf, projectCustomers } from './customerAccess'
import { latestEventTime, remindersOf } from './customerFacts'
import { conditionOn, matchesConditions } from './customerFields'
import { matchesNameOrPhone } from './customers'

/** A group that a user has created. It contains all customers who meet the conditions. */
export interface CustomGroup { id: string, groupName: string, conditions: Condition[] }

export interface Filter { groupIds?: (string | number)[], conditions?: Condition[] }

type Place = 'pin' | 'side' | 'other'

/** A user's groups in one project, and where the app shows them. */
export interface GroupBook { custom: CustomGroup[], places: Record<Place, string[]> }

export const books = new Map<string, GroupBook>()

const since = (days: number) => toTimeRange([addDays(toDay(), -days), toDay()])

function firstGroups(): CustomGroup[] {
  return [
    { id: '901', groupName: '高意向待签约', conditions: [conditionOn('intent_level', ['A', 'B']), conditionOn('deal_status', ['1'])] },
    // The week ends today, whichever day that is, until the user changes the group.
    { id: '902', groupName: '近一周动态', get conditions() { return [conditionOn('last_event_time', since(6))] } },
    { id: '903', groupName: '改善四房', conditions: [conditionOn('tag_purpose', ['改善']), conditionOn('tag_rooms', ['四房'])] },
    { id: '904', groupName: '关注学区', conditions: [conditionOn('tag_concerns', ['学区'])] },
  ]
}

export function groupBookOf({ userId, estateId }: Me): GroupBook {
  const key = `${userId} ${estateId}`
  if (!books.has(key))
    books.set(key, { custom: firstGroups(), places: { pin: ['1', '2', '3', '901', '902', '5', '6', '4'], side: ['904'], other: ['903'] } })
  return books.get(key)!
}

const builtInGroups: Record<string, (customer: Customer, me: Me) => boolean> = {
  1: () => true,
  2: (customer, me) => remindersOf(customer, me).length > 0,
  4: ({ valid }) => !valid,
  5: (customer, { userId }) => customer.consultantId === userId && isShared(customer),
}

const sharedWith = (me: Me) => projectCustomers(me).filter(customer => memberOf(customer, me.userId))
/** The user's customers and those that colleagues have shared. Searches and the list of followed customers use these. */
const withShared = (me: Me) => [...new Set([...customerBookOf(me), ...sharedWith(me)])]
function newestFirst(list: Customer[]): Customer[] {
  const times = new Map(list.map(customer => [customer, latestEventTime(customer) ?? 0]))
  return list.sort((a, b) => times.get(b)! - times.get(a)!)
}

export function searchCustomers(me: Me, key: string): Customer[] {
  return newestFirst(withShared(me).filter(customer => matchesNameOrPhone(customer, key)))
}

/** All lists and counts of the customer book use this function, except searches. The customer with the newest event comes first. */
export function customersInGroup(me: Me, id: string | number = '1', filter?: Filter): Customer[] {
  const groupId = String(id)
  const findMembers = () => {
    if (groupId === '6')
      return sharedWith(me)
    if (groupId === '3')
      return withShared(me).filter(({ followers }) => followers.includes(me.userId))
    if (groupId === '0')
      return filterCustomers(me, filter)
    const conditions = groupBookOf(me).custom.find(({ id }) => id === groupId)?.conditions
    return customerBookOf(me).filter(customer =>
      conditions ? matchesConditions(customer, conditions) : builtInGroups[groupId]?.(customer, me))
  }
  return newestFirst(findMembers())
}

/**
 * The customers whom a filter finds; without a filter, the user's own. Lists, portraits, figures and assistants all use this function.
 * A customer must be in one of the groups and meet all conditions.
 */
export function filterCustomers(me: Me, { groupIds = [], conditions }: Filter = {}): Customer[] {
  const groups = [...new Set(groupIds.map(String))].filter(id => id !== '0')
  const within = groups.length ? new Set(groups.flatMap(id => customersInGroup(me, id))) : customerBookOf(me)
  return [...within].filter(customer => matchesConditions(customer, conditions))
}

export const groupNameOf = (me: Me, id: string) => [...PinGroupEnum, ...groupBookOf(me).custom].find(group => group.id === id)?.groupName
