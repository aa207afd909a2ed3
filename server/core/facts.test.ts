import { afterAll, expect, it, vi } from 'vitest'
import { DAY } from '@/utils/date'

afterAll(() => void vi.useRealTimers())

it.each([
  ['just after midnight, in a new year', new Date(2027, 0, 1, 0, 4)],
  ['in the morning', new Date(2026, 2, 1, 8, 30)],
  ['late in the evening, at a year\'s end', new Date(2026, 11, 31, 23, 56)],
])('has something to show of everything %s', async (_, now) => {
  vi.useFakeTimers({ toFake: ['Date'], now })
  vi.resetModules()
  const { visits } = await import('../visits/visits')
  const { hits, NEEDS, pointsIn, SALES } = await import('../models/models')
  const { recordingOf } = await import('../recordings/recordings')
  const { teamOf } = await import('../analytics/figures')
  const { customerOf } = await import('../customers/customers')

  const before = (days: number) => visits.filter(({ estateId, startTime }) => estateId === '501' && startTime < now.getTime() - days * DAY).length
  expect(before(90)).toBeGreaterThan(20)
  const told = new Set(hits.map(({ speechId }) => speechId))
  expect([SALES, NEEDS].flatMap(category => pointsIn('301', category)).filter(({ id }) => !told.has(id))).toEqual([])

  const recorded = visits.flatMap(({ recordingIds }) => recordingIds)
  expect(recorded.length - new Set(recorded).size).toBe(1)
  expect(visits.some(({ assistantIds, recordingIds }) => recordingIds.some(id => assistantIds.includes(recordingOf(id)!.userId)))).toBe(true)
  expect(visits.filter(({ recordingIds, customerId }) => recordingIds.length && !customerOf(customerId)!.zeVovozId)).toEqual([])

  // Totals are listed by team.
  expect(visits.filter(visit => !teamOf(visit))).toEqual([])
  const meet = visits.filter(visit => visits.some(other => other !== visit && other.userId === visit.userId && other.startTime < visit.endTime && visit.startTime < other.endTime && !other.recordingIds.some(id => visit.recordingIds.includes(id))))
  expect(meet).toEqual([])
  expect(visits.filter(({ customerId, order, startTime }) => visits.some(other => other.customerId === customerId && other.order < order && other.startTime >= startTime))).toEqual([])
})
