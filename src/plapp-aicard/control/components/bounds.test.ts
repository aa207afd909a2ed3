import { expect, it } from 'vitest'
import { fromDate, toTime } from '@/utils/date'
import { endBounds, startBounds } from './bounds'

const now = toTime('2026-05-16 16:00')
const texts = ({ min, max }: { min: number, max: number }) => [min, max].map(time => fromDate(time, 'dd hh:mm:ss'))

it.each([
  ['the end of a reception begun hours ago', endBounds('2026-05-16 10:00:00', now), ['16 10:01:00', '16 14:31:00']],
  ['the end of a reception begun two minutes ago', endBounds('2026-05-16 15:58:00', now), ['16 15:59:00', '16 16:00:00']],
  ['the end of a reception begun just now', endBounds('2026-05-16 15:59:40', now), ['16 16:00:00', '16 16:00:00']],
  ['a start after an earlier reception', startBounds('2026-05-16 09:30:00', now), ['16 09:31:00', '16 16:00:00']],
  ['a start right after an earlier reception', startBounds('2026-05-16 15:59:30', now), ['16 16:00:00', '16 16:00:00']],
  ['a start without an earlier reception', startBounds('', now), ['15 16:00:00', '16 16:00:00']],
])('limits the times offered for %s', (_, bounds, expected) => expect(texts(bounds)).toEqual(expected))
