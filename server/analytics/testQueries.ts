import type { Ask } from '../core/asUser'
import type { StatQuery } from '@/api/analytics'
import type { Period } from '@/api/analyticsDetail'
import type { Condition } from '@/utils/conditions'
import { getCustomerList } from '@/api/customer'

/** For tests: how a card asks for its figures, and how long the list behind them is. */

export function statQuery({ startTime, endTime }: Period, config: object = {}, dateType = 'day'): StatQuery {
  return { dateType, startTime, endTime, config: JSON.stringify(config), customerParam: null }
}

export async function countListedCustomers(ask: Ask, conditions: Condition[], groupIds = ['0']): Promise<number> {
  const { total } = await ask(getCustomerList, { page: 1, size: 1, groupId: '0', tempCondition: { groupIds, conditions } })
  return Number(total)
}
