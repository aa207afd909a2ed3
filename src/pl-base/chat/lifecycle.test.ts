import { expect, it, vi } from 'vitest'
import { connect } from './lifecycle'

const client = vi.hoisted(() => ({ listen: vi.fn(), enter: vi.fn(), call: vi.fn() }))
vi.mock('./connection', () => ({ createConnection: () => client }))
vi.mock('@/kit/push', () => ({ getPushToken: async () => 'address' }))
vi.mock('../utils/chatStorage', () => ({ setImLoginedData: () => {} }))
vi.mock('../utils/log', () => ({ logFailure: () => {} }))

it('registers the phone for push notices when the chat connects after a failed sign-in', async () => {
  client.enter.mockRejectedValue(new Error('no network'))
  await connect()
  client.call.mockClear()
  client.listen.mock.calls[0]![0]({ name: 'SDK_READY', data: {} })
  await vi.waitFor(() => expect(client.call).toHaveBeenCalledWith('registerPush', expect.objectContaining({ token: 'address' })))
})
