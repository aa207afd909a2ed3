import { expect, it, vi } from 'vitest'
import { normalizeData, onNetworkChange, watchNetwork } from './network'

vi.mock('./native', () => ({ isNative: true }))
const phone = vi.hoisted(() => ({ tell: (_: object) => {} }))
vi.mock('@capacitor/network', () => ({ Network: { addListener: (_: string, tell: typeof phone.tell) => phone.tell = tell } }))

it('leaves out what a server does not know, and takes its ids for texts', () => {
  const told = { id: 7, groupID: 0, valid: 1, name: null, userIds: [1, '2'], rows: [{ visitId: 3, phone: null, count: 4 }, null] }
  expect(normalizeData(told)).toStrictEqual({ id: '7', groupID: '0', valid: 1, userIds: ['1', '2'], rows: [{ visitId: '3', count: 4 }, undefined] })
})

it('counts on a network that Android could not check', async () => {
  const heard = vi.fn()
  onNetworkChange(({ connected }) => heard(connected))
  await watchNetwork()
  phone.tell({ connected: false, connectionType: 'wifi' })
  phone.tell({ connected: false, connectionType: 'none' })
  expect(heard.mock.calls).toEqual([[true], [false]])
})
