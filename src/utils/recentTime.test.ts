import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { computed } from 'vue'
import { DAY, fromDate, startOfDay, toTime } from './date'
import { formatRecentTime, msgDateForm } from './recentTime'
import { refreshToday } from './today'

beforeEach(() => vi.useFakeTimers({ now: toTime('2026-01-01 10:00') }))
afterEach(() => vi.useRealTimers())

it.each([
  ['2026-01-01 23:05:00', '今天 23:05', '今天'],
  [String(toTime('2025-12-31 08:00')), '昨天 08:00', '昨天'],
  ['2026-05-12 10:30:00', '05/12 10:30', '05/12'],
  [new Date(toTime('2025-12-30 08:00')), '2025/12/30 08:00', '2025/12/30'],
  ['soon', '', ''],
  [null, '', ''],
])('writes %s by the calendar day', (time, full, day) => {
  expect([formatRecentTime(time), formatRecentTime(time, { appendTime: false })]).toEqual([full, day])
})

it('updates a time on the screen after midnight', () => {
  const text = computed(() => formatRecentTime('2026-01-01 08:00'))
  expect(text.value).toBe('今天 08:00')
  vi.setSystemTime(toTime('2026-01-02'))
  refreshToday()
  expect(text.value).toBe('昨天 08:00')
})

it('labels a time by its day', () => {
  const midnight = startOfDay()
  expect(msgDateForm(midnight + 60000)).toBe('00:01')
  expect(msgDateForm(midnight - 60000)).toBe('昨天 23:59')
  expect(msgDateForm(midnight - DAY - 60000)).toBe(fromDate(midnight - DAY - 60000, 'yyyy年MM月dd日 23:59'))
})
