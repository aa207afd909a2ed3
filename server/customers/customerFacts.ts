import type { Me } from '../account/sessions'
import type { Customer } from './customers'
import { isUnderWay } from '../reception/visitOrders'
import { analysisState } from '../visits/visitFacts'
import { todosOf } from './customerTodos'
import { visitsBy, visitStatusOf } from './customerVisits'
import { scoreOfCustomer } from './serviceScores'

export const lastVisitOf = (customer: Customer) => visitsBy(customer).at(-1)

export const latestEventTime = (customer: Customer) => lastVisitOf(customer)?.startTime

/** Being received now, or the recording of the last visit is still being transcribed or analysed. */
export function statusOf(customer: Customer): 'IN_SERVICE' | 'IN_SYNC' | '' {
  const last = lastVisitOf(customer)
  if (!last)
    return ''
  if (isUnderWay(last))
    return 'IN_SERVICE'
  return [1, 11].includes(analysisState(last)) ? 'IN_SYNC' : ''
}

/** Special visits have no stage, as in the figures. */
export function visitStage(customer: Customer): number {
  const visits = visitsBy(customer)
  const counted = visits.findLast(({ special }) => !special) ?? visits.at(-1)
  return visitStatusOf(counted?.order ?? 0)
}

export function serviceScore(customer: Customer): number | undefined {
  const score = scoreOfCustomer(customer)
  return score < 0 ? undefined : score
}

/** What the consultant still has to do for them. */
export const remindersOf = (customer: Customer, me: Me) => customer.valid ? todosOf(customer, me).filter(({ status }) => !status) : []
