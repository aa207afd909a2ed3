import type { ReceptionRecord } from '@/api/virtualVisit'
import { DAY, toTime } from '@/utils/date'

/** After a week the end stands. */
export const mayChangeEnd = ({ endVisitTime }: Partial<ReceptionRecord>) => Boolean(endVisitTime) && Math.abs(Date.now() - toTime(endVisitTime!)) < 7 * DAY
