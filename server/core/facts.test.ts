import type { Visit } from '../visits/visits'
import { afterAll, expect, it, vi } from 'vitest'
import { DAY, fromDate, toTime } from '@/utils/date'

afterAll(() => void vi.useRealTimers())

it.each([
  ['just after midnight, in a new year', toTime('2027-01-01 00:04')],
  ['in the morning', toTime('2026-03-01 08:30')],
  ['late in the evening, at a year\'s end', toTime('2026-12-31 23:56')],
])('creates complete and consistent demo data %s', async (_, now) => {
  vi.useFakeTimers({ toFake: ['Date'], now })
  vi.resetModules()
  const { visits } = await import('../visits/visits')
  const { hits, NEEDS, pointsIn, SALES } = await import('../models/models')
  const { recordingOf } = await import('../recordings/recordings')
  const { teamOf } = await import('../analytics/figures')
  const { customerOf } = await import('../customers/customers')

  const longAgo = now - 90 * DAY
  expect(visits.filter(({ estateId, startTime }) => estateId === '501' && startTime < longAgo).length).toBeGreaterThan(20)
  const told = new Set(hits.map(({ speechId }) => speechId))
  expect([SALES, NEEDS].flatMap(category => pointsIn('301', category)).filter(({ id }) => !told.has(id))).toEqual([])

  const recorded = visits.flatMap(({ recordingIds }) => recordingIds)
  expect(recorded.length - new Set(recorded).size).toBe(1)
  const recordersOf = ({ recordingIds }: Visit) => recordingIds.map(id => recordingOf(id)!.userId)
  expect(visits.some(visit => recordersOf(visit).some(id => visit.assistantIds.includes(id)))).toBe(true)
  expect(visits.filter(({ recordingIds, customerId }) => recordingIds.length && !customerOf(customerId)!.zeVovozId)).toEqual([])

  // Every visit needs a team, because totals are listed by team.
  expect(visits.filter(visit => !teamOf(visit))).toEqual([])
  // A consultant never receives two customers at a time, unless one recording holds both.
  const overlap = (one: Visit, other: Visit) => one.startTime < other.endTime && other.startTime < one.endTime
  const areTogether = (one: Visit, other: Visit) => one.recordingIds.some(id => other.recordingIds.includes(id))
  const clashes = visits.filter(visit => visits
    .filter(other => other !== visit && other.userId === visit.userId)
    .some(other => overlap(visit, other) && !areTogether(visit, other)))
  expect(clashes).toEqual([])
  const disordered = visits.filter(({ customerId, order, startTime }) => visits
    .filter(other => other.customerId === customerId && other.order < order)
    .some(earlier => earlier.startTime >= startTime))
  expect(disordered).toEqual([])
  // No visit starts at night. The newest is left out: it is always under way when the back end starts.
  const hours = visits.slice(1).map(({ startTime }) => Number(fromDate(startTime, 'hh')))
  expect(hours.filter(hour => hour < 8 || hour > 20)).toEqual([])
})
