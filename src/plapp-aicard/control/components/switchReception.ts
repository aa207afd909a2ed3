import type { SaleCard } from '@/api/console'
import type { Envelope } from '@/api/endpoint'
import { managerEnd, managerStart } from '@/api/console'
import { withLoading } from '@/kit/feedback'
import { fromDate } from '@/utils/date'
import { sleep } from '@/utils/pace'

/** The user waits for the badge no longer than this. After that the list shows what the badge does. */
const MAX_WAIT_MS = 1000

/** With status 6 the reception could not be ended, so it still runs. */
export const isRunning = ({ status }: SaleCard) => status === 1 || status === 6

/** Starts or ends a consultant's reception. Returns after a second at the latest, with a function that waits for the server's answer. */
export async function switchReception(sale: SaleCard, time?: number): Promise<() => Promise<Envelope>> {
  const { id, saleId } = sale
  const text = time && fromDate(time, 'yyyy-MM-dd hh:mm:ss')
  const reply = (isRunning(sale) ? managerEnd : managerStart)(text ? { id, saleId, startVisitTime: text, endVisitTime: text } : sale)
  await withLoading(Promise.race([reply, sleep(MAX_WAIT_MS)]), { mask: true })
  return () => reply
}
