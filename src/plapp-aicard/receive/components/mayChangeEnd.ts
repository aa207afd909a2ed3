import type { ReceptionRecord } from '@/api/virtualVisit'
import { DAY, toTime } from '@/utils/date'

const WEEK = 7 * DAY

/** The end of a reception can be corrected for a week. */
export function mayChangeEnd({ endVisitTime }: Partial<ReceptionRecord>): boolean {
  return Boolean(endVisitTime) && Math.abs(Date.now() - toTime(endVisitTime!)) < WEEK
}
