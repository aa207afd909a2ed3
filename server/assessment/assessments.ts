import type { Me } from '../account/sessions'
import type { Customer } from '../customers/customers'
import type { Visit } from '../visits/visits'
import type { TableField } from '@/utils/answers'
import { DAY } from '@/utils/date'
import { isManager } from '../account/people'
import { memberOf } from '../customers/collaborations'
import { customerOf } from '../customers/customers'
import { visitsBy } from '../customers/customerVisits'
import { isUnderWay } from '../reception/visitOrders'
import { visitOf, visits } from '../visits/visits'

/** After each visit, the consultant checks a table of what is known about the customer. */
export interface Assessment {
  /** "e" and the visit's id. */
  id: string
  visit: Visit
  customer: Customer
  /** 0: not submitted yet, 1: submitted, -1: not needed, because the visit was special. */
  status: 0 | 1 | -1
  reason: string
  /** The id of the chat message that asks the consultant for all tables of a week. */
  messageId: string
}

/** Visits whose tables were already submitted when the back end started. Consultants take about three days, and forget some. */
const submittedBefore = new Set(visits.filter(({ id, startTime }) => startTime < Date.now() - 3 * DAY && Number(id) % 7 > 0))

/** Tables submitted since the start, and drafts, both by the assessment's id. */
export const submitted = new Map<string, number>()
export const drafts = new Map<string, TableField[]>()
/** The model's description of the customer as the consultant has edited it, by the assessment's id. */
export const descriptions = new Map<string, string>()

export const batchIdOf = (consultantId: string) => `m${consultantId}`

const eventIdOf = ({ id }: Visit) => `e${id}`

function statusOf(visit: Visit): Assessment['status'] {
  if (visit.special)
    return -1
  return submitted.has(eventIdOf(visit)) || submittedBefore.has(visit) ? 1 : 0
}

export function assessmentOf(visit: Visit): Assessment[] {
  const customer = customerOf(visit.customerId)
  if (!customer?.dizevId)
    return []
  return [{
    id: eventIdOf(visit),
    visit,
    customer,
    status: statusOf(visit),
    reason: visit.special?.specialReason ?? '',
    messageId: batchIdOf(customer.consultantId),
  }]
}

const viewCounts = new Map<string, number>()
export const addTableView = ({ customer: { id } }: Assessment) => void viewCounts.set(id, (viewCounts.get(id) ?? 0) + 1)
/** How often users opened the customer's tables. A table that was submitted before the start counts as opened once. */
export function countTableViews(customer: Customer): number {
  const opened = assessmentsOf(customer).filter(({ visit, status }) => status === 1 && submittedBefore.has(visit))
  return (viewCounts.get(customer.id) ?? 0) + opened.length
}

export function assessmentBy(id: string): Assessment | undefined {
  const visit = visitOf(id.slice(1))
  return visit && id === eventIdOf(visit) ? assessmentOf(visit)[0] : undefined
}
/** The oldest first. */
export const assessmentsOf = (customer: Customer) => visitsBy(customer).flatMap(assessmentOf)
/** All assessments of a project, the newest first. A visit that is still going on has no assessment yet. */
export function assessmentsIn(estateId: string): Assessment[] {
  return visits.filter(visit => visit.estateId === estateId && !isUnderWay(visit)).flatMap(assessmentOf)
}

/** The tables that one message asks a consultant for: only the newest of each customer. */
export function batchOf(messageId: string, estateId: string) {
  return assessmentsIn(estateId)
    .filter(({ messageId: own, status, visit }) => own === messageId && status >= 0 && visit.startTime > Date.now() - 7 * DAY)
    .filter(({ customer }, at, all) => all.findIndex(({ customer: { id } }) => id === customer.id) === at)
}

/** Whether a colleague has shared the customer with this user, with the right to edit. */
export const isSharedWith = (me: Me, customer: Customer) => memberOf(customer, me.userId)?.authority === 'EDIT'
/** The consultant fills in the table, or a colleague with whom the customer is shared for editing. Managers correct single answers and send reminders. */
export const mayFill = (me: Me, customer: Customer) => isSharedWith(me, customer) || (customer.consultantId === me.userId && !isManager(me))
