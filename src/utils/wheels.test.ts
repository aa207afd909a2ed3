import { expect, it } from 'vitest'
import { toTime } from './date'
import { computeWheels } from './wheels'

const from = (min: string, max: string) => [toTime(min), toTime(max)] as [number, number]

it('offers only times within the limits on the first and last day', () => {
  const limits = from('2024-01-31 10:30', '2025-12-31 23:59:59')
  const first = computeWheels([2024, 1, 31, 10], limits, 30)
  expect(first.columns.map(column => column[0])).toEqual([2024, 1, 31, 10, 30])
  expect(first.columns[4]).toEqual([30])
  expect(computeWheels([2024, 1, 31, 11], limits, 30).columns[4]).toEqual([0, 30])
  expect(computeWheels([2025, 12, 31, 23, 59], limits, 30).parts).toEqual([2025, 12, 31, 23, 30])
})

it.each([
  ['selects the last day if the month is shorter', [2024, 2, 31, 9, 5], [2024, 2, 29, 9, 5]],
  ['resets the wheels of smaller units after a wheel has moved', [2024, 2], [2024, 2, 1, 0, 0]],
  ['does not go past the latest time', [2025, 12, 31, 23, 59], [2025, 3, 10, 8, 15]],
])('%s', (_, wanted, parts) => {
  expect(computeWheels(wanted, from('2024-01-01 00:00', '2025-03-10 08:15')).parts).toEqual(parts)
})
