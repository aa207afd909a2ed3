import { expect, it } from 'vitest'
import { tidied } from './network'

it('leaves out what a server does not know, and takes its ids for texts', () => {
  const told = { id: 7, groupID: 0, valid: 1, name: null, userIds: [1, '2'], rows: [{ visitId: 3, phone: null, count: 4 }, null] }
  expect(tidied(told)).toStrictEqual({ id: '7', groupID: '0', valid: 1, userIds: ['1', '2'], rows: [{ visitId: '3', count: 4 }, undefined] })
})
