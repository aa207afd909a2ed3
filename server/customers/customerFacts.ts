import type { Me } from '../account/sessions'
import type { Customer } from './customers'
import { DAY } from '@/utils/date'
import { projects } from '../account/places'
import { customers } from './customers'
import { todosOf } from './customerTodos'
import { visitsBy, visitStatusOf } from './customerVisits'
import { scoreOfCustomer } from './serviceScores'

const HOUR = 3600000

export const lastVisitOf = (customer: Customer) => visitsBy(customer).at(-1)

/** One customer of each project is in the show room right now. */
const isAway = (customer: Customer) => lastVisitOf(customer)!.startTime < Date.now() - 3 * DAY
const arrivals = new Map(projects.flatMap(({ id }) => {
  const guest = customers.find(customer => customer.estateId === id && customer.valid && !customer.deal && isAway(customer))
  return guest ? [[guest.id, Date.now() - 25 * 60000] as const] : []
}))

export const latestEvent = (customer: Customer) => arrivals.get(customer.id) ?? lastVisitOf(customer)?.startTime

/** Being received now, or the recording of a visit that ended lately is still on its way. */
export function statusOf(customer: Customer): 'IN_SERVICE' | 'IN_SYNC' | '' {
  if (arrivals.has(customer.id))
    return 'IN_SERVICE'
  const last = lastVisitOf(customer)
  return last?.recordingIds.length && last.startTime > Date.now() - 3 * HOUR ? 'IN_SYNC' : ''
}

/** Special visits have no stage, as in the figures; whoever is being received is at their next visit. */
export function visitStage(customer: Customer): number {
  const visits = visitsBy(customer)
  const counted = visits.findLast(({ special }) => !special) ?? visits.at(-1)
  return visitStatusOf(arrivals.has(customer.id) ? visits.length + 1 : counted?.order ?? 0)
}

export function serviceScore(customer: Customer): number | undefined {
  const score = scoreOfCustomer(customer)
  return score < 0 ? undefined : score
}

/** What the consultant still has to do for them. */
export const remindersOf = (customer: Customer, me: Me) => customer.valid ? todosOf(customer, me).filter(({ status }) => !status) : []
