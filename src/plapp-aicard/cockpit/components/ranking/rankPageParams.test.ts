import { expect, it } from 'vitest'
import { rankQuery } from './rankPageParams'

it.each([[905, 3], ['905', '3']])('filters by talk point %j of category %j, given as numbers or text', (speechId, modelCategory) => {
  const card = { speechId, modelCategory, dimensionId: '' } as unknown as { speechId: string }
  const time = { startTime: '', endTime: '', timeType: '', timeTypeIndex: '' }
  expect(rankQuery({ ...time, teamId: '', ...card })).toEqual({ startTime: '', endTime: '', teamIds: [], speechId, modelCategory })
})
