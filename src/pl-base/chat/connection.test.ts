import { expect, it, vi } from 'vitest'
import { createConnection } from './connection'

vi.mock('../config', () => ({ appConfig: { pellow: 'https://company.example/services' } }))
vi.stubGlobal('location', { href: 'https://site.example/h5/' })

it('finds the chat where the other services are, also behind a path', () => {
  const WebSocket = vi.fn()
  vi.stubGlobal('WebSocket', WebSocket)
  createConnection(() => ({ appKey: 'app', accId: 'im-101', token: 'known' }), async () => {}).enter()
  expect(String(WebSocket.mock.calls[0])).toBe('wss://company.example/services/chat/socket')
})
