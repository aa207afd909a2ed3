import { afterEach, expect, it, vi } from 'vitest'
import { fromDate, toTime } from './date'
import { msgDateForm } from './recentTime'

afterEach(() => void vi.useRealTimers())

const noon = Date.UTC(2024, 4, 5, 4, 3, 9)

it.each([
  [noon, '2024-05-05 日 12:03:09'],
  [String(noon), '05/05 12:03', 'MM/dd hh:mm'],
  ['2024-5-5 12:03', '2024.05.05 12:03:00', 'yyyy.MM.dd hh:mm:ss'],
  ['2024/05/05', '05月05日 00:00', 'MM月dd日 hh:mm'],
  [noon, '2024-05-05  ', 'yyyy-MM-dd  '],
  [noon, '05 dd', 'dd dd'],
  ['', ''],
  ['later', ''],
])('formats "%s" as "%s"', (time, text, pattern?: string) => {
  expect(fromDate(time, pattern)).toBe(text)
})

it('reads 0 and "0" as the time 0', () => {
  expect([toTime(0), toTime('0')]).toEqual([0, 0])
})

it.each([
  ['2024-03-01 00:30', '00:30'],
  ['2024-02-29 23:59', '昨天 23:59'],
  ['2024-02-28 23:59', '2024年02月28日 23:59'],
])('labels a message of %s on 1 March with %s', (time, label) => {
  vi.useFakeTimers({ now: toTime('2024-03-01 09:00') })
  expect(msgDateForm(toTime(time))).toBe(label)
})
