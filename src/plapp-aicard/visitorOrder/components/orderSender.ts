import type { Envelope } from '@/api/endpoint'
import type { NewVisit, NextStep, PhoneMatch } from '@/api/visitOrder'
import { wasProcessed } from '@/api/endpoint'
import { fetchAddVisitApi, fetchVisitAddNext } from '@/api/visitOrder'

/** The last visit on the same day of each customer who may have this phone number. */
function visitsIn({ preciseCustomer, suspectedCustomers }: Partial<PhoneMatch> = {}) {
  return [preciseCustomer, ...suspectedCustomers ?? []].flatMap((customer) => {
    const { sameDayLastVisitId: id, sameDayLastVisitUserIds: [userId] = [] } = customer ?? {}
    return id ? [{ id, userId }] : []
  })
}

/**
 * Creates the visit of an order only once, and returns its id, even if the user sends the order again. If the first request got no answer, the visit may exist all the same: the next try looks for it first.
 * `isSameOrder`: the visit was created from this very order, not from an earlier version of it.
 */
export function orderSender({ userId, customerId, minorSaleUsersId, mergeItem, match, ...visitor }: Partial<NextStep>) {
  let visitId: string | undefined
  /** The order that was sent last, unless the server has refused it. */
  let sent: NewVisit | undefined

  async function find(consultant: string): Promise<string | undefined> {
    const now = visitsIn(await fetchVisitAddNext(visitor as NextStep) ?? undefined)
    const former = visitsIn(match).map(({ id }) => id)
    return now.find(({ id, userId }) => userId === consultant && !former.includes(id))?.id
  }

  return async (order: NewVisit): Promise<{ id: string, isSameOrder: boolean }> => {
    if (sent)
      visitId ??= await find(sent.userId)
    if (!visitId) {
      sent = order
      visitId = await fetchAddVisitApi(order).catch((error: Envelope) => {
        if (wasProcessed(error))
          sent = undefined
        throw error
      })
    }
    return { id: visitId, isSameOrder: JSON.stringify(order) === JSON.stringify(sent) }
  }
}
