import type { Customer } from '../customers/customers'
import { statusOf } from '../customers/customerFacts'
import { cutSound } from './sound'

const MINUTE = 60000
const lengths = [[0, MINUTE], [MINUTE, 2 * MINUTE], [2 * MINUTE, 2.5 * MINUTE]] as const
const segments = new Map<string, string[]>()

/** A reception is uploaded piece by piece while it goes on. */
export function segmentsOf(customer: Customer): string[] {
  if (statusOf(customer) !== 'IN_SERVICE')
    return []
  const known = segments.get(customer.id) ?? lengths.map(([from, to]) => cutSound(from, to))
  segments.set(customer.id, known)
  return known
}
