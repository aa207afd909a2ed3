import { expect, it } from 'vitest'
import { fillDefaults } from './kind'

it('takes the place of what an answer leaves out or sends as null, also in its records', () => {
  const empty = { count: 0, rate: 0, teams: { names: [] as string[], best: '' } }
  expect(fillDefaults(empty, { count: 5, rate: null, teams: { best: '一组' } as typeof empty.teams })).toEqual({ count: 5, rate: 0, teams: { names: [], best: '一组' } })
  expect(fillDefaults(empty, null)).toEqual(empty)
})
