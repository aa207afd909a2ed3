import type { LoginInfo } from '@/api/account'
import { expect, it, vi } from 'vitest'
import { userInfo } from '@/api/account'
import { createConnection } from './connection'
import { getConversationList } from './conversations'
import { connect } from './lifecycle'

const client = vi.hoisted(() => ({ listen: vi.fn(), enter: vi.fn(), call: vi.fn(), close: vi.fn(), settled: vi.fn() }))
const stored = vi.hoisted(() => ({ token: 'former', setLoginInfoSync: vi.fn() }))
vi.mock('@/api/account', () => ({ userInfo: vi.fn() }))
vi.mock('./connection', () => ({ createConnection: vi.fn(() => client) }))
vi.mock('@/kit/push', () => ({ getPushToken: async () => 'address' }))
vi.mock('../utils/chatStorage', () => ({ setImLoginedData: () => {} }))
vi.mock('../utils/log', () => ({ logFailure: () => {} }))
vi.mock('../utils/storage', async actual => ({ ...await actual<object>(), getToken: () => stored.token, setLoginInfoSync: stored.setLoginInfoSync }))

it('registers the phone for push notices when the chat connects after a failed sign-in', async () => {
  client.enter.mockRejectedValue(new Error('no network'))
  await connect()
  client.call.mockClear()
  client.listen.mock.calls[0]![0]({ name: 'SDK_READY', data: {} })
  await vi.waitFor(() => expect(client.call).toHaveBeenCalledWith('registerPush', expect.objectContaining({ token: 'address' })))
})

it('drops a conversation that the server no longer sends when the chat connects again', async () => {
  await connect()
  const tell = client.listen.mock.lastCall![0]
  const update = (...ids: string[]) => tell({ name: 'CONVERSATION_LIST_UPDATED', data: ids.map(conversationID => ({ conversationID })) })
  update('GROUP1', 'GROUP2')
  update('GROUP3')
  tell({ name: 'SDK_NOT_READY' })
  const idsNow = async () => (await getConversationList()).data.conversationList.map(({ conversationID }) => conversationID)
  expect(await idsNow()).toEqual(['GROUP1', 'GROUP2', 'GROUP3'])
  update('GROUP2', 'GROUP3')
  update('GROUP3')
  expect(await idsNow()).toEqual(['GROUP2', 'GROUP3'])
})

it('does not store the data of a user who has been replaced while the chat asked for new credentials', async () => {
  await connect()
  const renewCredentials = vi.mocked(createConnection).mock.lastCall![1]
  vi.mocked(userInfo).mockResolvedValue({ code: '0', data: {} as LoginInfo })
  await renewCredentials()
  expect(stored.setLoginInfoSync).toHaveBeenCalledTimes(1)
  const late = renewCredentials()
  stored.token = 'newer'
  await late
  expect(stored.setLoginInfoSync).toHaveBeenCalledTimes(1)
})
