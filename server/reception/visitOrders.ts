import type { Customer } from '../customers/customers'
import type { Visit } from '../visits/visits'
import type { Reception } from './receptions'
import { HOUR, MINUTE } from '@/utils/date'
import { customers } from '../customers/customers'
import { visitsBy } from '../customers/customerVisits'
import { addVisit, isRecorded, visitOf } from '../visits/visits'
import { beginReception, hasEnded, isSameConsultant, pastReceptionsOf, receptions, runningReceptionOf, visitOfReception } from './receptions'

/** The desk starts a reception and writes the visit order at the same time. Up to this many milliseconds apart, they belong together. */
const SAME_TIME_MS = 10000
/** If a consultant writes an order later than this after the customer's arrival, the customer was already received, without the badge. */
const MAX_WAIT_MS = 20 * MINUTE

/** Visit orders whose customers still wait for their consultant, with the id of the user who wrote the order. */
const waitingOrders = new Map<Visit, string>()

/** Whether the customer came to this consultant, at most an hour before the reception started, and before it ended. */
function isPossibleOrder(reception: Reception, visit: Visit): boolean {
  const { startTime, endTime = Infinity } = reception
  return isSameConsultant(reception)(visit) && visit.startTime > startTime - HOUR && visit.startTime < endTime
}

/** A customer who comes during a reception waits for the next one. But if the consultant has written the order, it is about the customer of this reception. */
function isOrderOf(reception: Reception, visit: Visit, writerId?: string): boolean {
  return isPossibleOrder(reception, visit) && (writerId === reception.userId || visit.startTime < reception.startTime + SAME_TIME_MS)
}

/**
 * Finds the waiting order for a reception. A customer who came just when it started is preferred.
 * If several orders are possible, it is unknown whom the consultant receives. Special visits need no recording.
 */
function findWaitingOrder(reception: Reception): Visit | undefined {
  const { startTime } = reception
  const orders = [...waitingOrders]
    .filter(([visit, writerId]) => !visit.special && !isRecorded(visit) && isOrderOf(reception, visit, writerId))
    .map(([visit]) => visit)
  const sent = orders.filter(visit => visit.startTime >= startTime && visit.startTime < startTime + SAME_TIME_MS)
  const [order, ...others] = sent.length ? sent : orders
  return others.length ? undefined : order
}

export function visitOrderOf(reception: Reception): Visit | undefined {
  return visitOfReception(reception) ?? visitOf(reception.orderId ?? '') ?? (hasEnded(reception) ? undefined : findWaitingOrder(reception))
}

/** Whether the customer is being received now. */
export function isUnderWay(visit: Visit): boolean {
  const running = runningReceptionOf(visit)
  return running !== undefined && visitOrderOf(running) === visit
}

/** Whether the customer still waits for the consultant. Orders that the consultant wrote don't count. */
export function isStillWaiting(visit: Visit): boolean {
  const writerId = waitingOrders.get(visit)
  return writerId !== undefined && writerId !== visit.userId && !isRecorded(visit) && visit.startTime > Date.now() - HOUR
}

/** When a reception ends, its order is fixed. Customers who may have been received instead no longer count as waiting, because it is unknown whether they still wait. */
export function assignOrder(reception: Reception): void {
  const order = visitOrderOf(reception)
  reception.orderId = order?.id
  for (const visit of waitingOrders.keys()) {
    if (visit === order || (isPossibleOrder(reception, visit) && (!order || visit.startTime < reception.startTime)))
      waitingOrders.delete(visit)
  }
}

/**
 * Finds the past reception that a new order is about, and returns it.
 * Otherwise the customer waits for a reception. If both are possible, a user has to bind the recording by hand.
 */
export function matchOrder(order: Visit, writerId: string): Reception | undefined {
  const unmatched = pastReceptionsOf(order).filter(reception => !visitOrderOf(reception))
  const running = runningReceptionOf(order)
  const nextStartTime = running?.startTime ?? Date.now()
  // A customer who came towards the end of a reception waits for the next one.
  // But an order that is written right after the end can have a time before it, because users choose whole minutes. It belongs to the past reception.
  const isNearest = ({ startTime, endTime = 0 }: Reception) => order.startTime - startTime <= nextStartTime - order.startTime
    || (!running && endTime - order.startTime < MINUTE)
  const past = unmatched.findLast(reception => isPossibleOrder(reception, order) && isNearest(reception))
  if (past && isOrderOf(past, order, writerId)) {
    past.orderId = order.id
    return past
  }
  // A consultant who joins a colleague's reception writes a second order for the same customer.
  const isJoined = receptions.some(reception =>
    isPossibleOrder(reception, order) && visitOrderOf(reception)?.customerId === order.customerId)
  const hasLeft = ({ endTime = 0 }: Reception) => !running && order.startTime < endTime + HOUR
  const mayHaveLeft = writerId === order.userId && (nextStartTime - order.startTime > MAX_WAIT_MS || unmatched.some(hasLeft))
  if (!past && !isJoined && !mayHaveLeft)
    waitingOrders.set(order, writerId)
}

/** In the demo, one customer is being received right now: the one whose last visit is the longest ago. */
const demoConsultant = { userId: '103', estateId: '501' }
const lastVisitTime = (customer: Customer) => visitsBy(customer).at(-1)?.startTime ?? 0
const [guest] = customers
  .filter(({ consultantId, estateId }) => consultantId === demoConsultant.userId && estateId === demoConsultant.estateId)
  .filter(({ valid, deal }) => valid && !deal)
  .sort((a, b) => lastVisitTime(a) - lastVisitTime(b))
const { startTime } = beginReception(demoConsultant, Date.now() - 25 * MINUTE)
const order = visitsBy(guest!).length + 1
waitingOrders.set(addVisit({ ...demoConsultant, customerId: guest!.id, assistantIds: [], order, startTime }), demoConsultant.userId)
