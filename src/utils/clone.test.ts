import { expect, it } from 'vitest'
import { deepClone } from './clone'

it('copies objects that contain themselves', () => {
  const list = [1, { when: new Date(5) }]
  const record: Record<string, unknown> = { list, again: list }
  record.self = record
  const copy = deepClone(record)
  expect(copy).toEqual(record)
  expect(copy.self).toBe(copy)
  expect(copy.again).toBe(copy.list)
  expect(copy.list).not.toBe(list)
})
