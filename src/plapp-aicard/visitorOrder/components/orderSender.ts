import type { Envelope } from '@/api/endpoint'
import type { NewVisit, NextStep, PhoneMatch } from '@/api/visitOrder'
import { isAnswer } from '@/api/endpoint'
import { fetchAddVisitApi, fetchVisitAddNext } from '@/api/visitOrder'

/** The visits that the first step finds: on the same day, of whoever may have that number. */
function visitsIn({ preciseCustomer, suspectedCustomers }: Partial<PhoneMatch> = {}) {
  return [preciseCustomer, ...suspectedCustomers ?? []].flatMap((customer) => {
    const { sameDayLastVisitId: id, sameDayLastVisitUserIds: [userId] = [] } = customer ?? {}
    return id ? [{ id, userId }] : []
  })
}

/**
 * Sends an order once, and gives the visit's id, also when asked again: the next page may not have come. Where no server answered, the order may be there all the same: the next try looks for it first.
 * `isAsked`: the visit is as this try asks for it, not as an earlier one did.
 */
export function orderSender({ userId, customerId, minorSaleUsersId, mergeItem, match, ...given }: Partial<NextStep>) {
  let made: string | undefined
  /** No server has refused it. */
  let sent: NewVisit | undefined

  async function find(consultant: string): Promise<string | undefined> {
    const now = visitsIn(await fetchVisitAddNext(given as NextStep) ?? undefined)
    const former = visitsIn(match).map(({ id }) => id)
    return now.find(({ id, userId }) => userId === consultant && !former.includes(id))?.id
  }

  return async (order: NewVisit): Promise<{ id: string, isAsked: boolean }> => {
    if (sent)
      made ??= await find(sent.userId)
    if (!made) {
      sent = order
      made = await fetchAddVisitApi(order).catch((error: Envelope) => {
        if (isAnswer(error))
          sent = undefined
        throw error
      })
    }
    return { id: made, isAsked: JSON.stringify(order) === JSON.stringify(sent) }
  }
}
