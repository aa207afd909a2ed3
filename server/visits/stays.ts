import { readJson } from '@/utils/msg'
import { Shelf } from '../core/shelf'
import { customerOf } from '../customers/customers'
import { visitsWith } from './sight'

/** How long people look at a customer's page, or listen to their recordings: the page views that the app reports tell it. */

/** Of a longer stay, only this much counts: the user has probably put the phone away. */
const AWAY_MS = 30 * 60000

const customersOn = new Map<string, (id: string) => (string | undefined)[]>([
  ['plapp-customer/detail/index', id => [customerOf(id)?.id]],
  ['plapp-aicard/resouce/detail', id => visitsWith(id).map(({ customerId }) => customerId)],
])

/** By the id of the page view. Clients send these without a login, so their number is limited. */
const running = new Shelf<string, { customerIds: string[], since: number }>(1000)
const stayed = new Map<string, number>()

export function comeTo(viewId: string, page: string, query: string): void {
  const customerIds = customersOn.get(page)?.(String(readJson<{ id?: string }>(query).id)).flatMap(id => id ?? []) ?? []
  if (customerIds.length)
    running.set(viewId, { customerIds, since: Date.now() })
}

export function leave(viewId: string): void {
  const { customerIds = [], since = 0 } = running.get(viewId) ?? {}
  running.delete(viewId)
  customerIds.forEach(id => stayed.set(id, msWith(id) + Math.min(Date.now() - since, AWAY_MS)))
}

export const msWith = (customerId: string) => stayed.get(customerId) ?? 0
