import { DAY, fromDate, startOfDay, toTime } from '@/utils/date'
import { toDateParts } from '@/utils/wheels'

/** "2024.3.5 09:05-10:30"; the end has a date only if it is on another day. `short`: the start has no leading zeros. */
export function timeSpan(startTime: string | undefined, endTime?: string, short = false): string {
  const start = toTime(startTime || '')
  if (Number.isNaN(start))
    return ''
  const day = (time: number) => toDateParts(time).slice(1, 3).join('.')
  const [year, , , hour, minute] = toDateParts(start)
  const began = `${year}.${day(start)} ${short ? `${hour}:${minute}` : fromDate(start, 'hh:mm')}`
  const end = toTime(endTime || '')
  if (Number.isNaN(end))
    return began
  const sameDay = end - startOfDay(start) < DAY
  return `${began}-${sameDay ? '' : `${day(end)} `}${fromDate(end, 'hh:mm')}`
}
