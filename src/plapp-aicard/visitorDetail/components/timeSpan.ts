import { DAY, fromDate, startOfDay, toTime } from '@/utils/date'

/** "2024.3.5 09:05-10:30"; the end names its day when that is another one. `short`: the start without leading zeros. */
export function timeSpan(startTime: string | undefined, endTime?: string, short = false): string {
  const start = toTime(startTime || '')
  if (Number.isNaN(start))
    return ''
  const date = new Date(start)
  const day = (time: number) => `${new Date(time).getMonth() + 1}.${new Date(time).getDate()}`
  const began = `${date.getFullYear()}.${day(start)} ${short ? `${date.getHours()}:${date.getMinutes()}` : fromDate(start, 'hh:mm')}`
  const end = toTime(endTime || '')
  if (Number.isNaN(end))
    return began
  const sameDay = end - startOfDay(start) < DAY
  return `${began}-${sameDay ? '' : `${day(end)} `}${fromDate(end, 'hh:mm')}`
}
