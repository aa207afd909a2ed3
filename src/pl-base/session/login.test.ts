import { expect, it, vi } from 'vitest'
import { connectChat } from './login'

const connect = vi.hoisted(() => vi.fn())
vi.mock('../chat', () => ({ connect }))
vi.mock('@/kit/network', async original => ({ ...await original<object>(), waitBeforeRetry: async () => {} }))
vi.mock('../utils/storage', async original => ({ ...await original<object>(), getToken: () => 'token' }))
vi.mock('../utils/log', () => ({ logFailure: () => {} }))

it('connects the user to the chat later if its code could not be fetched', async () => {
  connect.mockRejectedValueOnce(new Error('Failed to fetch dynamically imported module'))
  await connectChat()
  expect(connect).toHaveBeenCalledTimes(2)
})
