import type { SearchItem } from '../searchItem'
import type { DayRange } from '@/utils/day'
import type { Preset } from '@/utils/presets'
import { periodOfDays, toDay } from '@/utils/day'
import { presets } from '@/utils/presets'

/** The preset periods. `type` is the server's name for each. */
export const periods: { label: Preset, type: string }[] = [
  { label: '今日', type: 'today' },
  { label: '昨日', type: 'yestoday' },
  { label: '近7日', type: 'seven' },
  { label: '近30日', type: 'thirty' },
  { label: '近90日', type: 'ninety' },
]
export const CUSTOM = String(periods.length)
export const labelOf = (index: string) => periods[Number(index)]?.label ?? '自定义'

type ChosenPeriod = Omit<SearchItem, 'teamId'>

/** The dates are counted from today. */
export function presetPeriod(index: string): ChosenPeriod {
  const { label, type } = periods[Number(index)]!
  return { ...periodOfDays(presets[label](toDay())), timeTypeIndex: index, timeType: type }
}
export const customPeriod = (days: DayRange): ChosenPeriod => ({ ...periodOfDays(days), timeTypeIndex: CUSTOM, timeType: '' })
