import { expect, it } from 'vitest'
import { fromDate } from '@/utils/date'
import { customPeriod, periods, presetPeriod } from './periods'

it('includes the whole last day of a period', () => {
  const now = fromDate(Date.now(), 'yyyy-MM-dd hh:mm:ss')
  const holdsNow = periods.filter((_, at) => {
    const { startTime, endTime } = presetPeriod(String(at))
    return startTime <= now && now <= endTime
  })
  expect(holdsNow.map(({ label }) => label)).toEqual(['今日', '近7日', '近30日', '近90日'])
  expect(customPeriod(['2026-03-01', '2026-03-02'])).toMatchObject({ startTime: '2026-03-01 00:00:00', endTime: '2026-03-02 23:59:59' })
})
