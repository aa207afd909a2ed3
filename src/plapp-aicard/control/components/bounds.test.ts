import { expect, it } from 'vitest'
import { fromDate, toTime } from '@/utils/date'
import { endBounds, startBounds } from './bounds'

const now = toTime('2026-05-16 16:00')
const texts = ({ min, max }: { min: number, max: number }) => [min, max].map(time => fromDate(time, 'dd hh:mm:ss'))

it.each([
  ['hours ago', endBounds('2026-05-16 10:00:00', now), ['16 10:01:00', '16 14:31:00']],
  ['two minutes ago', endBounds('2026-05-16 15:58:00', now), ['16 15:59:00', '16 16:00:00']],
  ['just now', endBounds('2026-05-16 15:59:40', now), ['16 16:00:00', '16 16:00:00']],
  ['after an earlier one', startBounds('2026-05-16 09:30:00', now), ['16 09:31:00', '16 16:00:00']],
  ['right after an earlier one', startBounds('2026-05-16 15:59:30', now), ['16 16:00:00', '16 16:00:00']],
  ['for the first time', startBounds('', now), ['15 16:00:00', '16 16:00:00']],
])('a reception begun %s', (_, bounds, expected) => expect(texts(bounds)).toEqual(expected))
