import { afterEach, expect, it, vi } from 'vitest'
import { durationFormData, fromDate, msFormMin, msgDateForm, secondFormMin, toTime } from './date'

afterEach(() => void vi.useRealTimers())

const noon = new Date(2024, 4, 5, 12, 3, 9)

it.each([
  [noon, undefined, '2024-05-05 日 12:03:09'],
  [String(noon.getTime()), 'MM/dd hh:mm', '05/05 12:03'],
  ['2024-5-5 12:03', 'yyyy.MM.dd hh:mm:ss', '2024.05.05 12:03:00'],
  ['2024/05/05', 'MM月dd日 hh:mm', '05月05日 00:00'],
  [noon, 'yyyy-MM-dd  ', '2024-05-05  '],
  [noon, 'dd dd', '05 dd'],
  ['', undefined, ''],
  ['later', undefined, ''],
])('writes %s as %s', (time, pattern, text) => {
  expect(fromDate(time, pattern)).toBe(text)
})

it('takes 0 for the beginning of time, as a text too', () => {
  expect([toTime(0), toTime('0')]).toEqual([0, 0])
})

it.each([
  [durationFormData, 0, ''],
  [durationFormData, 1000, '00:00:01'],
  [durationFormData, 59999, '00:00:59'],
  [durationFormData, 3723000, '01:02:03'],
  [durationFormData, 100 * 3600000, '100:00:00'],
  [durationFormData, '3600000', ''],
  [msFormMin, 0, '0秒'],
  [msFormMin, '65', '1分5秒'],
  [msFormMin, 3600, '1小时0分0秒'],
  [secondFormMin, 0, '00:00'],
  [secondFormMin, 59.5, '01:00'],
  [secondFormMin, '6005', '100:05'],
])('%o of %s is "%s"', (format, duration, text) => {
  expect((format as (duration: unknown) => string)(duration)).toBe(text)
})

it.each([
  ['2024-03-01 00:30', '00:30'],
  ['2024-02-29 23:59', '昨天 23:59'],
  ['2024-02-28 23:59', '2024年02月28日 23:59'],
])('labels a message of %s on 1 March with %s', (time, label) => {
  vi.useFakeTimers({ now: toTime('2024-03-01 09:00') })
  expect(msgDateForm(toTime(time))).toBe(label)
})
