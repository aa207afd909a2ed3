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

/** After each visit the table of what is known of the customer is to be checked. */
export interface Assessment {
  /** "e" and the visit's id. */
  id: string
  visit: Visit
  customer: Customer
  /** 0 waits, 1 submitted, -1 none is due: the visit was a special one. */
  status: 0 | 1 | -1
  reason: string
  /** Under which the consultant is asked for all tables of a week. */
  messageId: string
}

/** What consultants had seen to at the start: they take some days, and forget some. */
const seen = new Set(visits.filter(({ id, startTime }) => startTime < Date.now() - 3 * DAY && Number(id) % 7 > 0))

/** Tables submitted here, and those begun: their answers by the event's id. */
export const submitted = new Map<string, number>()
export const drafts = new Map<string, TableField[]>()
/** What consultants made of the model's description. */
export const descriptions = new Map<string, string>()

export const batchIdOf = (consultantId: string) => `m${consultantId}`

const eventIdOf = ({ id }: Visit) => `e${id}`

function statusOf(visit: Visit): Assessment['status'] {
  if (visit.special)
    return -1
  return submitted.has(eventIdOf(visit)) || seen.has(visit) ? 1 : 0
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

const looks = new Map<string, number>()
export const lookAtTable = ({ customer: { id } }: Assessment) => void looks.set(id, (looks.get(id) ?? 0) + 1)
/** Whoever submitted a table before had opened it. */
export function looksAtTables(customer: Customer): number {
  const opened = assessmentsOf(customer).filter(({ visit, status }) => status === 1 && seen.has(visit))
  return (looks.get(customer.id) ?? 0) + opened.length
}

export function assessmentBy(id: string): Assessment | undefined {
  const visit = visitOf(id.slice(1))
  return visit && id === eventIdOf(visit) ? assessmentOf(visit)[0] : undefined
}
/** The first one first. */
export const assessmentsOf = (customer: Customer) => visitsBy(customer).flatMap(assessmentOf)
/** All of a project, the newest first. None is due while the customer is still there. */
export function assessmentsIn(estateId: string): Assessment[] {
  return visits.filter(visit => visit.estateId === estateId && !isUnderWay(visit)).flatMap(assessmentOf)
}

/** What a consultant is asked for together: one table a customer, their newest. */
export function batchOf(messageId: string, estateId: string) {
  return assessmentsIn(estateId)
    .filter(({ messageId: own, status, visit }) => own === messageId && status >= 0 && visit.startTime > Date.now() - 7 * DAY)
    .filter(({ customer }, at, all) => all.findIndex(({ customer: { id } }) => id === customer.id) === at)
}

/** Somebody else's table, shared to be filled in. */
export const isSharedWith = (me: Me, customer: Customer) => memberOf(customer, me.userId)?.authority === 'EDIT'
/** Managers look, and remind; filling it in is for the consultant. */
export const mayFill = (me: Me, customer: Customer) => isSharedWith(me, customer) || (customer.consultantId === me.userId && !isManager(me))
