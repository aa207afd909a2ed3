import { expect, it, vi } from 'vitest'
import { normalizeData, onNetworkChange, watchNetwork } from './network'

vi.mock('./native', () => ({ isNative: true }))
const phone = vi.hoisted(() => ({ tell: (_: object) => {} }))
vi.mock('@capacitor/network', () => ({ Network: { addListener: (_: string, tell: typeof phone.tell) => phone.tell = tell } }))

it('drops null values from answers, and turns IDs into strings', () => {
  const told = { id: 7, groupID: 0, valid: 1, name: null, userIds: [1, '2'], rows: [{ visitId: 3, phone: null, count: 4 }, null] }
  expect(normalizeData(told)).toStrictEqual({ id: '7', groupID: '0', valid: 1, userIds: ['1', '2'], rows: [{ visitId: '3', count: 4 }, undefined] })
})

it('treats Wi-Fi as connected even if Android could not check it', async () => {
  const heard = vi.fn()
  onNetworkChange(({ connected }) => heard(connected))
  await watchNetwork()
  phone.tell({ connected: false, connectionType: 'wifi' })
  phone.tell({ connected: false, connectionType: 'none' })
  expect(heard.mock.calls).toEqual([[true], [false]])
})
