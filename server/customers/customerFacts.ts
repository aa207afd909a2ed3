import type { Me } from '../account/sessions'
import type { Customer } from './customers'
import { runningOf } from '../reception/receptions'
import { writtenFor } from '../reception/waiting'
import { analysisState } from '../visits/visitFacts'
import { todosOf } from './customerTodos'
import { visitsBy, visitStatusOf } from './customerVisits'
import { scoreOfCustomer } from './serviceScores'

export const lastVisitOf = (customer: Customer) => visitsBy(customer).at(-1)

/** The reception that goes on with them. */
function receptionWith({ id, consultantId: userId, estateId }: Customer) {
  const running = runningOf({ userId, estateId })
  return running && (running.customerId ?? writtenFor(running)?.customerId) === id ? running : undefined
}

export const latestEvent = (customer: Customer) => receptionWith(customer)?.startTime ?? lastVisitOf(customer)?.startTime

/** Being received now, or the recording of the last visit is still being written down or analysed. */
export function statusOf(customer: Customer): 'IN_SERVICE' | 'IN_SYNC' | '' {
  if (receptionWith(customer))
    return 'IN_SERVICE'
  const last = lastVisitOf(customer)
  return last && [1, 11].includes(analysisState(last)) ? 'IN_SYNC' : ''
}

/** Special visits have no stage, as in the figures; whoever has come without a visit order is at their next visit. */
export function visitStage(customer: Customer): number {
  const visits = visitsBy(customer)
  const counted = visits.findLast(({ special }) => !special) ?? visits.at(-1)
  return visitStatusOf(receptionWith(customer)?.customerId ? visits.length + 1 : counted?.order ?? 0)
}

export function serviceScore(customer: Customer): number | undefined {
  const score = scoreOfCustomer(customer)
  return score < 0 ? undefined : score
}

/** What the consultant still has to do for them. */
export const remindersOf = (customer: Customer, me: Me) => customer.valid ? todosOf(customer, me).filter(({ status }) => !status) : []
