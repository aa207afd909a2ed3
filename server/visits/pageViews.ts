import { readJson } from '@/utils/readJson'
import { LimitedMap } from '../core/limitedMap'
import { customerOf } from '../customers/customers'
import { visitsWithRecording } from './visitAccess'

/** How long users look at a customer's page, or listen to the customer's recordings. This is measured by the page views that the app reports. */

/** Of a longer page view, only this much counts: the user has probably put the phone away. */
const MAX_VIEW_MS = 30 * 60000

const customersOn = new Map<string, (id: string) => (string | undefined)[]>([
  ['plapp-customer/detail/index', id => [customerOf(id)?.id]],
  ['plapp-aicard/resouce/detail', id => visitsWithRecording(id).map(({ customerId }) => customerId)],
])

/** By the id of the page view. Clients send these without a login, so their number is limited. */
const openPageViews = new LimitedMap<string, { customerIds: string[], since: number }>(1000)
const viewMsByCustomer = new Map<string, number>()

export function startPageView(viewId: string, page: string, query: string): void {
  const customerIds = customersOn.get(page)?.(String(readJson<{ id?: string }>(query).id)).flatMap(id => id ?? []) ?? []
  if (customerIds.length)
    openPageViews.set(viewId, { customerIds, since: Date.now() })
}

export function endPageView(viewId: string): void {
  const { customerIds = [], since = 0 } = openPageViews.get(viewId) ?? {}
  openPageViews.delete(viewId)
  customerIds.forEach(id => viewMsByCustomer.set(id, viewMsOf(id) + Math.min(Date.now() - since, MAX_VIEW_MS)))
}

export const viewMsOf = (customerId: string) => viewMsByCustomer.get(customerId) ?? 0
