import { DAY, fromDate, startOfDay, toTime } from './date'
import { startOfToday } from './today'

export type Time = number | string | Date | null | undefined

/** Milliseconds; undefined if the time is missing, empty, 0 or cannot be read. */
export function readTime(time: Time): number | undefined {
  return (time && toTime(time)) || undefined
}

/** "2026.05.15 16:20"; empty if there is no time. */
export function formatToMinute(time: Time, pattern = 'yyyy.MM.dd hh:mm'): string {
  const value = readTime(time)
  return value === undefined ? '' : fromDate(value, pattern)
}

/** The label above a chat message. */
export function msgDateForm(time = 0): string {
  const today = startOfToday()
  if (time >= today)
    return fromDate(time, 'hh:mm')
  return fromDate(time, time > today - DAY ? '昨天 hh:mm' : 'yyyy年MM月dd日 hh:mm')
}

/** "今天 09:05", "昨天 16:20", "05/12 10:30", "2025/12/31 08:00". "昨天" is the calendar day before today, not the last 24 hours. */
export function formatRecentTime(time: Time, { appendTime = true } = {}): string {
  const value = readTime(time)
  if (value === undefined)
    return ''
  const today = startOfToday()
  const days = Math.round((today - startOfDay(value)) / DAY)
  const thisYear = fromDate(value, 'yyyy') === fromDate(today, 'yyyy')
  const day = days === 0 ? '今天' : days === 1 ? '昨天' : thisYear ? 'MM/dd' : 'yyyy/MM/dd'
  return fromDate(value, appendTime ? `${day} hh:mm` : day)
}
