import type { Customer } from './customers'
import { DAY } from '@/utils/date'
import { customers } from './customers'
import { todosOf } from './customerTodos'
import { projects } from './places'
import { scoreOfCustomer } from './serviceScores'
import { visits } from './visits'

const HOUR = 3600000

/** The newest first. */
export const visitsBy = (customerId: string) => visits.filter(visit => visit.customerId === customerId)

/** One customer of each project is in the show room right now. */
const arrivals = new Map(projects.flatMap(({ id }) => {
  const guest = customers.find(customer => customer.estateId === id && customer.valid && !customer.deal && visitsBy(customer.id)[0]!.startTime < Date.now() - 3 * DAY)
  return guest ? [[guest.id, Date.now() - 25 * 60000] as const] : []
}))

export const latestEvent = ({ id }: Customer) => arrivals.get(id) ?? visitsBy(id)[0]?.startTime

/** Being received now, or the recording of a visit that ended lately is still on its way. */
export function statusOf({ id }: Customer): 'IN_SERVICE' | 'IN_SYNC' | '' {
  if (arrivals.has(id))
    return 'IN_SERVICE'
  const last = visitsBy(id)[0]
  return last?.recordingIds.length && last.startTime > Date.now() - 3 * HOUR ? 'IN_SYNC' : ''
}

/** 1 to 5, where 5 stands for all later ones. */
export const visitStage = ({ id }: Customer) => Math.min(5, visitsBy(id).length + Number(arrivals.has(id)))

export function serviceScore(customer: Customer): number | undefined {
  const score = scoreOfCustomer(customer)
  return score < 0 ? undefined : score
}

/** What the consultant still has to do for them. */
export const remindersOf = (customer: Customer) => customer.valid ? todosOf(customer).filter(({ status }) => !status) : []

/** To whom consultants opened a customer of theirs. */
export const shares = new Map<string, Set<string>>()
for (const { id: estateId } of projects) {
  const here = customers.filter(customer => customer.estateId === estateId && customer.valid)
  const colleagues = [...new Set(here.map(({ consultantId }) => consultantId))]
  here.filter((_, at) => at % 7 === 3).forEach(({ id, consultantId }, at) => {
    const others = colleagues.filter(colleague => colleague !== consultantId)
    if (others.length)
      shares.set(id, new Set([others[at % others.length]!]))
  })
}
