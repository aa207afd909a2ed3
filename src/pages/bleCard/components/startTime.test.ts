import { expect, it } from 'vitest'
import { startTimeOf } from './startTime'

it.each([
  ['M2260300117_20260516093105_1.opus', '2026-05-16 09:31:05'],
  ['M2260300117_2026051609310_1.opus', '_'],
  ['M2260300117_yyyyMMddHHmmss_1.opus', '_'],
  ['recording.opus', '_'],
])('%s began at %s', (name, time) => expect(startTimeOf(name)).toBe(time))
