import type { Customer } from '../customers/customers'
import { MINUTE } from '@/utils/date'
import { lastVisitOf, statusOf } from '../customers/customerFacts'
import { badgeWornBy } from '../reception/badges'
import { cutSound } from './sound'

const lengths = [[0, MINUTE], [MINUTE, 2 * MINUTE], [2 * MINUTE, 2.5 * MINUTE]] as const
const segments = new Map<string, string[]>()

/** During a reception, the badge uploads its recording in pieces. This returns their addresses. */
export function segmentsOf(customer: Customer): string[] {
  if (statusOf(customer) !== 'IN_SERVICE' || !badgeWornBy(lastVisitOf(customer)!))
    return []
  const addresses = segments.get(customer.id) ?? lengths.map(([from, to]) => cutSound(from, to))
  segments.set(customer.id, addresses)
  return addresses
}
