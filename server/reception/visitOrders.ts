import type { Customer } from '../customers/customers'
import type { Visit } from '../visits/visits'
import type { Reception, Whose } from './receptions'
import { customers } from '../customers/customers'
import { visitsBy } from '../customers/customerVisits'
import { addVisit, isRecorded, visits } from '../visits/visits'
import { begin, isOf, receptions, runningOf, visitOfReception } from './receptions'

const HOUR = 3600000

/** The customer came an hour before the start at most, and before the end. */
function mayBeOf({ startTime, endTime = Date.now() }: Reception, visit: Visit): boolean {
  return visit.startTime > startTime - HOUR && visit.startTime <= endTime
}

/** Which orders a consultant's receptions have, before recordings tell it: each one at most, and those nearest in time first. */
function ordersOf(whose: Whose): Map<Reception, Visit> {
  const isOwn = isOf(whose)
  const isSettled = ({ id }: Visit) => receptions.some(({ visitId }) => visitId === id)
  const open = visits.filter(visit => isOwn(visit) && !isRecorded(visit) && !isSettled(visit))
  const pairs = receptions
    .filter(reception => isOwn(reception) && !visitOfReception(reception))
    .flatMap(reception => open.filter(visit => mayBeOf(reception, visit)).map(visit => ({ reception, visit })))
  const distance = ({ reception, visit }: typeof pairs[number]) => Math.abs(reception.startTime - visit.startTime)
  const orders = new Map<Reception, Visit>()
  for (const { reception, visit } of pairs.sort((a, b) => distance(a) - distance(b))) {
    if (!orders.has(reception) && ![...orders.values()].includes(visit))
      orders.set(reception, visit)
  }
  return orders
}

export const orderOf = (reception: Reception) => visitOfReception(reception) ?? ordersOf(reception).get(reception)

/** Whether the customer is still there. */
export function isUnderWay(visit: Visit): boolean {
  const running = runningOf(visit)
  return running !== undefined && mayBeOf(running, visit) && orderOf(running) === visit
}

/** The desk knows whom it sends: here it is who was away the longest. */
export function writeOrder({ userId, estateId, startTime }: Reception): Visit | undefined {
  const lastCame = (customer: Customer) => visitsBy(customer).at(-1)?.startTime ?? 0
  const [customer] = customers
    .filter(customer => customer.consultantId === userId && customer.estateId === estateId)
    .filter(({ valid, deal }) => valid && !deal)
    .sort((a, b) => lastCame(a) - lastCame(b))
  if (!customer)
    return
  const order = visitsBy(customer).length + 1
  return addVisit({ customerId: customer.id, estateId, userId, assistantIds: [], order, startTime })
}

/** One customer is in the show room right now. */
writeOrder(begin({ userId: '103', estateId: '501' }, Date.now() - 25 * 60000))
