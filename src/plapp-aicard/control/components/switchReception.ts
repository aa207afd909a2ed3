import type { SaleCard } from '@/api/console'
import type { Envelope } from '@/api/endpoint'
import { managerEnd, managerStart } from '@/api/console'
import { withLoading } from '@/kit/feedback'
import { fromDate } from '@/utils/date'
import { sleep } from '@/utils/pace'

/** From then on the list tells how far the badge is. */
const SOON = 1000

/** One that could not be ended still runs. */
export const isRunning = ({ status }: SaleCard) => status === 1 || status === 6

/** Starts or ends a consultant's reception. Gives, after a second at the latest, a way to hear whether the badge has obeyed. */
export async function switchReception(sale: SaleCard, time?: number): Promise<() => Promise<Envelope>> {
  const { id, saleId } = sale
  const text = time && fromDate(time, 'yyyy-MM-dd hh:mm:ss')
  const reply = (isRunning(sale) ? managerEnd : managerStart)(text ? { id, saleId, startVisitTime: text, endVisitTime: text } : sale)
  await withLoading(Promise.race([reply, sleep(SOON)]), { mask: true })
  return () => reply
}
