import type { Day, DayRange } from './day'
import { addDays, clampRange, weekdayOf, weekOf } from './day'

/** "2024-05". */
export type Month = string

export const toMonth = (day: Day): Month => day.slice(0, 7)

const numbers = Array.from({ length: 12 }, (_, index) => String(index + 1).padStart(2, '0'))

export function monthsBetween([min, max]: DayRange): Month[] {
  const [first, last] = [Number(min.slice(0, 4)), Number(max.slice(0, 4))]
  const years = Array.from({ length: Math.max(0, last - first + 1) }, (_, index) => first + index)
  return years.flatMap(year => numbers.map(number => `${year}-${number}`)).filter(month => month >= toMonth(min) && month <= toMonth(max))
}

/** For a calendar whose weeks begin on Monday. `blanks`: the number of empty places before the first day of the month, `length`: the number of its days. */
export function getMonthGrid(month: Month): { blanks: number, length: number } {
  const [year, number] = month.split('-').map(Number) as [number, number]
  return { blanks: weekdayOf(`${month}-01`), length: new Date(year, number, 0).getDate() }
}

export interface PickRules {
  kind: 'day' | 'range' | 'week'
  limits: DayRange
  /** The two days of a range are at most this many days apart. */
  reach?: number
  /** A tap before the first day starts a new range. Otherwise, the tapped day becomes the start of the range. */
  forward?: boolean
}

const isRangeStarted = ({ kind }: PickRules, chosen: Day[]) => kind === 'range' && chosen.length === 1

/** The days that the user can tap now. */
export function getSelectableRange(rules: PickRules, chosen: Day[]): DayRange {
  const { limits, reach } = rules
  const [first] = chosen as [Day]
  return reach && isRangeStarted(rules, chosen) ? clampRange([addDays(first, -reach), addDays(first, reach)], limits) : limits
}

/** The chosen days after a tap. A week and a complete range are given by two days, the first and the last. */
export function selectDay(rules: PickRules, chosen: Day[], day: Day): Day[] {
  if (rules.kind === 'week')
    return clampRange(weekOf(day), rules.limits)
  const [first] = chosen as [Day]
  if (!isRangeStarted(rules, chosen) || (rules.forward && day < first))
    return [day]
  return [first, day].sort()
}
