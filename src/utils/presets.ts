import type { Day, DayRange } from './day'
import { addDays, addMonths, monthOf, weekOf, yearOf } from './day'

const lastDays = (count: number) => (today: Day): DayRange => [addDays(today, 1 - count), today]

/** The ready-made periods of all filters, by their labels. */
export const presets = {
  全部: today => ['2015-01-01', today],
  今日: lastDays(1),
  昨日: today => [addDays(today, -1), addDays(today, -1)],
  本周: today => [weekOf(today)[0], today],
  本月: today => [monthOf(today)[0], today],
  上月: today => monthOf(addMonths(today, -1)),
  本年: today => [yearOf(today)[0], today],
  近一周: lastDays(7),
  近一月: today => [addMonths(today, -1), today],
  近一年: today => [addMonths(today, -12), today],
  近1周: lastDays(7),
  近1月: lastDays(30),
  近1年: lastDays(365),
  近7日: lastDays(7),
  近30日: lastDays(30),
  近90日: lastDays(90),
} satisfies Record<string, (today: Day) => DayRange>

export type Preset = keyof typeof presets
