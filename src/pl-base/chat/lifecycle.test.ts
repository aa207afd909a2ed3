import { expect, it, vi } from 'vitest'
import { getConversationList } from './conversations'
import { connect } from './lifecycle'

const client = vi.hoisted(() => ({ listen: vi.fn(), enter: vi.fn(), call: vi.fn(), close: vi.fn(), settled: vi.fn() }))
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
