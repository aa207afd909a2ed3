import type { Me } from '../account/sessions'
import type { Customer } from './customers'
import { isUnderWay } from '../reception/visitOrders'
import { analysisState } from '../visits/visitFacts'
import { todosOf } from './customerTodos'
import { visitsBy, visitStatusOf } from './customerVisits'
import { scoreOfCustomer } from './serviceScores'

export const lastVisitOf = (customer: Customer) => visitsBy(customer).at(-1)

export const latestEventTime = (customer: Customer) => lastVisitOf(customer)?.startTime

/** IN_SERVICE: the customer is being received now. IN_SYNC: the recording of the last visit is still being transcribed or analysed. */
export function statusOf(customer: Customer): 'IN_SERVICE' | 'IN_SYNC' | '' {
  const last = lastVisitOf(customer)
  if (!last)
    return ''
  if (isUnderWay(last))
    return 'IN_SERVICE'
  return [1, 11].includes(analysisState(last)) ? 'IN_SYNC' : ''
}

/** The stage of the latest normal visit. If all visits were special, that of the last one. */
export function visitStage(customer: Customer): number {
  const visits = visitsBy(customer)
  const counted = visits.findLast(({ special }) => !special) ?? visits.at(-1)
  return visitStatusOf(counted?.order ?? 0)
}

export function serviceScore(customer: Customer): number | undefined {
  const score = scoreOfCustomer(customer)
  return score < 0 ? undefined : score
}

/** What the user still has to do for the customer. */
export const remindersOf = (customer: Customer, me: Me) => customer.valid ? todosOf(customer, me).filter(({ status }) => !status) : []
