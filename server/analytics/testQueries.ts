import type { Ask } from '../core/asUser'
import type { StatQuery } from '@/api/analytics'
import type { Period } from '@/api/analyticsDetail'
import type { Condition } from '@/utils/conditions'
import { getCustomerList } from '@/api/customer'

/** For tests: the query that a card sends for its figures, and the length of the list that they open. */

export function statQuery({ startTime, endTime }: Period, config: object = {}, dateType = 'day'): StatQuery {
  return { dateType, startTime, endTime, config: JSON.stringify(config), customerParam: null }
}

export async function countListedCustomers(ask: Ask, conditions: Condition[], groupIds = ['0']): Promise<number> {
  const { total } = await ask(getCustomerList, { page: 1, size: 1, groupId: '0', tempCondition: { groupIds, conditions } })
  return Number(total)
}
