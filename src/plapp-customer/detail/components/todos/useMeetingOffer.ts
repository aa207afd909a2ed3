import type { CustomerEvent } from './eventKinds'
import type { DizevId, TavoId } from '@/api/customerDetail'
import type { NextMeeting } from '@/components/assessment/nextMeeting'
import { entryTypes, fetchLastDizevSopApi } from '@/api/assessmentMeeting'
import { succeeded } from '@/api/endpoint'
import { nextMeeting } from '@/components/assessment/nextMeeting'

interface Asked { customerId: DizevId, todoId?: string, showIgnore: boolean }

const SUMMARISED = 2

const questions: Record<NextMeeting['step'], CustomerEvent['type']> = {
  begin: 'research-customer',
  goOn: 'continue-reception',
  wait: 'continue-reception',
  read: 'summary-finish',
}

/** Offers to begin, continue or read the customer's recorded meeting. */
export function useMeetingOffer(tavoId: TavoId, show: (event: CustomerEvent) => void) {
  async function start({ customerId, todoId, showIgnore }: Asked) {
    const next = await nextMeeting(entryTypes.recorded, { tavoId, customerId })
    if (next)
      show({ type: questions[next.step], target: { production: 'dizev', redirectUrl: next.redirectUrl }, todoId, showIgnore })
  }

  /** Points out the summary of the last meeting, if it has not been opened yet. */
  async function showSummary(customerId: DizevId) {
    const last = await fetchLastDizevSopApi({ tavoId, type: entryTypes.recorded })
    if (succeeded(last) && last.data?.stage === 3 && last.data.status === SUMMARISED)
      await start({ customerId, showIgnore: true })
    return succeeded(last)
  }

  return { start, showSummary }
}
