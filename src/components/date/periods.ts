import type { Day, DayRange } from '@/utils/day'
import { fromDate } from '@/utils/date'
import { addDays, clampRange, monthOf, toDay, weekOf, yearOf } from '@/utils/day'
import { presets } from '@/utils/presets'
import { startOfToday } from '@/utils/today'

export interface PeriodTab { id: string, label: string }

export const periodTabs: PeriodTab[] = [
  { id: '0', label: '日' },
  { id: '1', label: '周' },
  { id: '2', label: '月' },
  { id: '3', label: '年' },
  { id: '4', label: '总' },
]

const periods: Record<string, (day: Day) => DayRange> = { 1: weekOf, 2: monthOf, 3: yearOf }

/** There are no data from before this day. */
export const FIRST_DAY: Day = '2023-01-01'

/** The week, month or year that contains the day, cut off at the limits. */
export const periodAt = (id: string, day: Day, limits: DayRange): DayRange => clampRange(periods[id]!(day), limits)

export function shiftPeriod(id: string, [first, last]: DayRange, by: -1 | 1, limits: DayRange): DayRange {
  return periodAt(id, addDays(by < 0 ? first : last, by), limits)
}

/** The period with which each tab starts. `limits` ends today. */
export function getInitialPeriods(limits: DayRange, id: string, dates: (number | string | Date)[]): Record<string, DayRange> {
  const [first = limits[1], last = first] = dates.map(toDay)
  const at = (tab: string) => periodAt(tab, tab === id ? first : limits[1], limits)
  return {
    0: id === '0' && dates.length ? [first, last] : presets.近一周(limits[1]),
    1: at('1'),
    2: at('2'),
    3: at('3'),
    4: limits,
  }
}

export function periodText(id: string, [first, last]: DayRange): string {
  const [from, to] = [first, last].map(day => fromDate(day, 'MM月dd日'))
  const today = toDay(startOfToday())
  switch (id) {
    case '0':
      if (first === last && last === today)
        return '今日'
      return first === last && last === addDays(today, -1) ? '昨日' : `${from}至${to}`
    case '1': return `${from} 至 ${to}`
    case '2': return fromDate(first, 'yyyy年MM月')
    case '3': return fromDate(first, 'yyyy年')
    default: return `${fromDate(first, 'yyyy年')} 至 ${fromDate(last, 'yyyy年')}`
  }
}
