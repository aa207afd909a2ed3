import { expect, it } from 'vitest'
import { customers } from './customers'
import { hits } from './models'
import { recordings } from './recordings'
import { visits } from './visits'

it('holds together: visits, their customers, recordings and hits name one another', () => {
  const ids = new Set(recordings.map(({ id }) => id))
  expect(ids.size).toBe(recordings.length)
  expect(visits.every(({ customerId }) => customers.some(({ id }) => id === customerId))).toBe(true)
  expect(visits.flatMap(({ recordingIds }) => recordingIds).every(id => ids.has(id))).toBe(true)
  expect(hits.every(({ audioId }) => ids.has(audioId))).toBe(true)
  expect(visits.every(({ startTime, endTime }) => startTime < endTime && startTime < Date.now())).toBe(true)
})
