import type { PushTime } from '@/api/weekly'
import { fromDate, toTime } from '@/utils/date'
import { toDay } from '@/utils/day'

const twoDigits = (from: number, to: number) => Array.from({ length: to - from + 1 }, (_, at) => String(from + at).padStart(2, '0'))

export interface PushDay { name: '今天' | '明天', hours: string[], minutes: string[] }

const tomorrow: PushDay = { name: '明天', hours: twoDigits(0, 23), minutes: twoDigits(0, 59) }

/** The times that the user can choose. Today's minutes are the same for every hour. In the last minute of an hour, the times begin with the next hour. */
export function pushDays(now: Date): PushDay[] {
  const [hour, minute] = fromDate(now, 'hh:mm').split(':').map(Number) as [number, number]
  const isLast = minute === 59
  const today: PushDay = { name: '今天', hours: twoDigits(isLast ? hour + 1 : hour, 23), minutes: twoDigits(isLast ? 0 : minute + 1, 59) }
  return today.hours.length ? [today, tomorrow] : [tomorrow]
}

/** If the chosen time has passed meanwhile, the report is sent at once. */
export function pushTime(name: PushDay['name'], hour: string, minute: string, now: Date): PushTime {
  const pushTime = `${hour}:${minute}:00`
  const isToday = name === '今天'
  const hasImmediatelyPush = isToday && toTime(`${toDay(now)} ${pushTime}`) <= now.getTime()
  return { pushTime, pushDay: isToday ? 1 : 2, hasImmediatelyPush }
}
