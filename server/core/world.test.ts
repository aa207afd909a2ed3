import { expect, it } from 'vitest'
import { tenants } from '../account/organization'
import { customers } from '../customers/customers'
import { dimensions, hits, models, talkPointOf, talkPoints } from '../models/models'
import { recordings } from '../recordings/recordings'
import { essays } from '../scripts/essays'
import { scenesOf } from '../visits/scenes'
import { visits } from '../visits/visits'

it('uses each id only once, and refers only to existing data', () => {
  const idsOf = (facts: { id: string }[]) => new Set(facts.map(({ id }) => id))
  for (const facts of [customers, visits, recordings, models, dimensions, talkPoints, essays, hits.map(({ hitId: id }) => ({ id }))])
    expect(idsOf(facts).size).toBe(facts.length)

  const [customerIds, audioIds, storedModels] = [idsOf(customers), idsOf(recordings), idsOf(models)]
  expect(visits.filter(({ customerId }) => !customerIds.has(customerId))).toEqual([])
  expect(visits.flatMap(({ recordingIds }) => recordingIds).filter(id => !audioIds.has(id))).toEqual([])
  expect(visits.flatMap(({ modelIds }) => modelIds).filter(id => !storedModels.has(id))).toEqual([])
  expect(hits.filter(({ audioId, speechId, modelId }) => !audioIds.has(audioId) || talkPointOf(speechId)?.modelId !== modelId)).toEqual([])
  expect(essays.filter(({ speechId }) => !talkPointOf(speechId))).toEqual([])
  const scenes = tenants.filter(({ status }) => status).flatMap(({ id }) => scenesOf(id))
  const placed = scenes.flatMap(({ areas }) => areas).flatMap(({ dimensionIds }) => dimensionIds)
  expect(placed.filter(id => !idsOf(dimensions).has(id))).toEqual([])
  expect(visits.every(({ startTime, endTime }) => startTime < endTime && startTime < Date.now())).toBe(true)
})
