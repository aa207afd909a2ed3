import { DAY, fromDate, toTime } from './date'

/** "2024-05-15". Such texts can be compared and sorted, and have no hours and no time zone. */
export type Day = string
/** Both days are included. */
export type DayRange = [first: Day, last: Day]

export const toDay = (time: number | string | Date = Date.now()): Day => fromDate(time, 'yyyy-MM-dd')

const partsOf = (day: Day) => day.split('-').map(Number) as [number, number, number]

export const addDays = (day: Day, count: number): Day => toDay(toTime(day) + count * DAY)

/** The same date in another month, or the last day of that month if the month is shorter. */
export function addMonths(day: Day, count: number): Day {
  const [year, month, date] = partsOf(day)
  const last = new Date(Date.UTC(year, month + count, 0))
  return toDay(last.setUTCDate(Math.min(date, last.getUTCDate())))
}

/** 0 for a Monday, 6 for a Sunday. */
export const weekdayOf = (day: Day) => ('日一二三四五六'.indexOf(fromDate(day, 'ww')) + 6) % 7

export function weekOf(day: Day): DayRange {
  const monday = addDays(day, -weekdayOf(day))
  return [monday, addDays(monday, 6)]
}

export function monthOf(day: Day): DayRange {
  const first = `${day.slice(0, 7)}-01`
  return [first, addDays(addMonths(first, 1), -1)]
}

export const yearOf = (day: Day): DayRange => [`${day.slice(0, 4)}-01-01`, `${day.slice(0, 4)}-12-31`]

/** From the first second of the first day to the last second of the last one. */
export const toTimeRange = ([first, last]: readonly Day[]): [startTime: string, endTime: string] => [`${first} 00:00:00`, `${last} 23:59:59`]

/** The same times as an object, as requests need them. */
export function periodOfDays(days: DayRange): { startTime: string, endTime: string } {
  const [startTime, endTime] = toTimeRange(days)
  return { startTime, endTime }
}

/** The part of a range that lies within the limits. */
export const clampRange = ([first, last]: DayRange, [min, max]: DayRange): DayRange => [first < min ? min : first, last > max ? max : last]
