import { expect, it } from 'vitest'
import { periodLabel } from './periodLabel'

it.each([
  ['day', '12/28-1/3'],
  ['week', '12/28-1/3'],
  ['month', '2026/12'],
  ['year', '2026年'],
  ['total', '2026/12/28-2027/01/03'],
  ['hour', ''],
])('shows a period of the type %s as "%s"', (dateType, label) => expect(periodLabel(dateType, '2026-12-28 00:00:00', '2027-01-03 23:59:59')).toBe(label))

it('shows a single day without an end', () => expect(periodLabel('day', '2026-12-28 00:00:00', '2026-12-28 23:59:59')).toBe('12/28'))
