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
/** If consultants write an order later than this after the customer came, they have already received the customer, without the badge. */
const MAX_WAIT_MS = 20 * MINUTE

/** Visit orders whose customers still wait for their consultant, with the id of the user who wrote the order. */
const waitingOrders = new Map<Visit, string>()

/** The customer came an hour before the start at most, and before the end. */
function isPossibleOrder(reception: Reception, visit: Visit): boolean {
  const { startTime, endTime = Infinity } = reception
  return isSameConsultant(reception)(visit) && visit.startTime > startTime - HOUR && visit.startTime < endTime
}

/** A customer who comes during a reception waits for the next one. Only an order that the consultant writes meanwhile is about the customer who is there. */
function isOrderOf(reception: Reception, visit: Visit, writerId?: string): boolean {
  return isPossibleOrder(reception, visit) && (writerId === reception.userId || visit.startTime < reception.startTime + SAME_TIME_MS)
}

/**
 * The customer of this reception: the one who came when it started, or else the one who had come by then.
 * If there are several, it is unknown whom the consultant receives. Special visits need no recording.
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

/** Whether the customer is still there. */
export function isUnderWay(visit: Visit): boolean {
  const running = runningReceptionOf(visit)
  return running !== undefined && visitOrderOf(running) === visit
}

/** Whether a customer whom the desk has sent still waits for their consultant. */
export function isStillWaiting(visit: Visit): boolean {
  const writerId = waitingOrders.get(visit)
  return writerId !== undefined && writerId !== visit.userId && !isRecorded(visit) && visit.startTime > Date.now() - HOUR
}

/** When a reception ends, its order is fixed. Other customers who may have been received instead no longer count as waiting, because nobody can tell. */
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
  // But an order that is written right after the end has the same minute, and is about the past reception.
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

/** One customer is in the show room right now: who was away the longest. */
const demoConsultant = { userId: '103', estateId: '501' }
const lastVisitTime = (customer: Customer) => visitsBy(customer).at(-1)?.startTime ?? 0
const [guest] = customers
  .filter(({ consultantId, estateId }) => consultantId === demoConsultant.userId && estateId === demoConsultant.estateId)
  .filter(({ valid, deal }) => valid && !deal)
  .sort((a, b) => lastVisitTime(a) - lastVisitTime(b))
const { startTime } = beginReception(demoConsultant, Date.now() - 25 * MINUTE)
const order = visitsBy(guest!).length + 1
waitingOrders.set(addVisit({ ...demoConsultant, customerId: guest!.id, assistantIds: [], order, startTime }), demoConsultant.userId)
