import type { Day, DayRange } from './day'
import type { PickRules } from './month'
import type { Preset } from './presets'
import { expect, it } from 'vitest'
import { getMonthGrid, getSelectableRange, monthsBetween, selectDay } from './month'
import { presets } from './presets'

it.each<[Day, Preset, DayRange]>([
  ['2024-03-31', '上月', ['2024-02-01', '2024-02-29']],
  ['2024-01-15', '上月', ['2023-12-01', '2023-12-31']],
  ['2024-03-31', '近一月', ['2024-02-29', '2024-03-31']],
  ['2024-02-29', '近一年', ['2023-02-28', '2024-02-29']],
  ['2024-01-03', '近一周', ['2023-12-28', '2024-01-03']],
  ['2024-01-01', '昨日', ['2023-12-31', '2023-12-31']],
  ['2024-05-19', '本周', ['2024-05-13', '2024-05-19']],
  ['2024-05-20', '本周', ['2024-05-20', '2024-05-20']],
  ['2024-05-20', '近90日', ['2024-02-21', '2024-05-20']],
])('on %s "%s" is %j', (today, preset, span) => {
  expect(presets[preset](today)).toEqual(span)
})

it.each([
  ['2024-09', { blanks: 6, length: 30 }],
  ['2024-04', { blanks: 0, length: 30 }],
  ['2024-02', { blanks: 3, length: 29 }],
  ['2100-02', { blanks: 0, length: 28 }],
])('lays out the month %s', (month, grid) => {
  expect(getMonthGrid(month)).toEqual(grid)
})

it('lists months across the end of a year', () => {
  expect(monthsBetween(['2023-11-30', '2024-01-01'])).toEqual(['2023-11', '2023-12', '2024-01'])
})

const limits: DayRange = ['2023-01-01', '2024-05-15']
const range: PickRules = { kind: 'range', limits }
const forward: PickRules = { ...range, forward: true }
const week: PickRules = { kind: 'week', limits }

it.each<[string, PickRules, Day[], Day[]]>([
  ['one day', { kind: 'day', limits }, ['2024-05-10', '2024-05-08'], ['2024-05-08']],
  ['a range', range, ['2024-05-08', '2024-05-12'], ['2024-05-08', '2024-05-12']],
  ['a range from its end', range, ['2024-01-02', '2023-12-30'], ['2023-12-30', '2024-01-02']],
  ['a range of one day', range, ['2024-05-08', '2024-05-08'], ['2024-05-08', '2024-05-08']],
  ['the start of a new range', range, ['2024-05-08', '2024-05-12', '2024-05-10'], ['2024-05-10']],
  ['a range that may only grow forward', forward, ['2024-05-10', '2024-05-08', '2024-05-12'], ['2024-05-08', '2024-05-12']],
  ['a week over two months', week, ['2024-02-01'], ['2024-01-29', '2024-02-04']],
  ['this week', week, ['2024-05-14'], ['2024-05-13', '2024-05-15']],
  ['the first week', week, ['2023-01-01'], ['2023-01-01', '2023-01-01']],
])('picks %s', (_, rules, taps, chosen) => {
  expect(taps.reduce<Day[]>((chosen, day) => selectDay(rules, chosen, day), [])).toEqual(chosen)
})

it('after the first tap, offers only days that can end the range', () => {
  const rules = { ...range, reach: 365 }
  expect(getSelectableRange(rules, ['2023-03-01'])).toEqual(['2023-01-01', '2024-02-29'])
  expect(getSelectableRange(rules, ['2024-05-01'])).toEqual(['2023-05-02', '2024-05-15'])
  expect(getSelectableRange(rules, ['2023-03-01', '2023-03-05'])).toEqual(limits)
})
