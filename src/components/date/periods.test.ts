import type { DayRange } from '@/utils/day'
import { afterEach, expect, it, vi } from 'vitest'
import { toTime } from '@/utils/date'
import { getInitialPeriods, periodText, shiftPeriod } from './periods'

afterEach(() => void vi.useRealTimers())

/** 15 May 2024 is a Wednesday. */
const limits: DayRange = ['2023-01-01', '2024-05-15']

it('starts each tab with the period that today belongs to', () => {
  expect(getInitialPeriods(limits, '0', [])).toEqual({
    0: ['2024-05-09', '2024-05-15'],
    1: ['2024-05-13', '2024-05-15'],
    2: ['2024-05-01', '2024-05-15'],
    3: ['2024-01-01', '2024-05-15'],
    4: limits,
  })
  expect(getInitialPeriods(['2023-01-01', '2024-05-19'], '0', [])[1]).toEqual(['2024-05-13', '2024-05-19'])
})

it.each([
  ['0', ['2024-03-01 00:00:00', '2024-03-07 23:59:59'], ['2024-03-01', '2024-03-07']],
  ['1', ['2024-04-29', '2024-05-05'], ['2024-04-29', '2024-05-05']],
  ['1', ['2023-01-01', '2023-01-01'], ['2023-01-01', '2023-01-01']],
  ['2', [toTime('2024-02-01'), toTime('2024-02-10')], ['2024-02-01', '2024-02-29']],
  ['3', ['2024-01-01', '2024-12-31'], ['2024-01-01', '2024-05-15']],
  ['4', ['2024-01-01', '2024-02-01'], limits],
])('fits a given period to tab %s: %j', (tab, given, span) => {
  expect(getInitialPeriods(limits, tab, given)[tab]).toEqual(span)
})

it.each<[string, DayRange, -1 | 1, DayRange]>([
  ['1', ['2023-01-02', '2023-01-08'], -1, ['2023-01-01', '2023-01-01']],
  ['1', ['2023-01-01', '2023-01-01'], 1, ['2023-01-02', '2023-01-08']],
  ['1', ['2024-05-06', '2024-05-12'], 1, ['2024-05-13', '2024-05-15']],
  ['2', ['2024-03-01', '2024-03-31'], -1, ['2024-02-01', '2024-02-29']],
  ['2', ['2023-12-01', '2023-12-31'], 1, ['2024-01-01', '2024-01-31']],
  ['3', ['2023-01-01', '2023-12-31'], 1, ['2024-01-01', '2024-05-15']],
])('tab %s steps from %j by %i to %j', (tab, span, by, next) => {
  expect(shiftPeriod(tab, span, by, limits)).toEqual(next)
})

it.each<[string, DayRange, string]>([
  ['0', ['2024-05-15', '2024-05-15'], '今日'],
  ['0', ['2024-05-14', '2024-05-14'], '昨日'],
  ['0', ['2024-05-14', '2024-05-15'], '05月14日至05月15日'],
  ['1', ['2024-05-13', '2024-05-15'], '05月13日 至 05月15日'],
  ['2', ['2024-05-01', '2024-05-15'], '2024年05月'],
  ['3', ['2024-01-01', '2024-05-15'], '2024年'],
  ['4', limits, '2023年 至 2024年'],
])('tab %s shows %j as "%s"', (tab, span, text) => {
  vi.useFakeTimers({ now: toTime('2024-05-15 18:00') })
  expect(periodText(tab, span)).toBe(text)
})
