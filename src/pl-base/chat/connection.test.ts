import { expect, it, vi } from 'vitest'
import { createConnection } from './connection'

const phone = vi.hoisted(() => ({ wake: () => {}, change: (_: object) => {}, isHidden: false }))
vi.mock('@/kit/app', () => ({ onAppShow: (fn: () => void) => phone.wake = fn, isAppHidden: () => phone.isHidden }))
vi.mock('@/kit/network', async original => ({ ...await original<object>(), onNetworkChange: (fn: typeof phone.change) => phone.change = fn }))
vi.mock('../config', () => ({ appConfig: { pellow: 'https://company.example/services' } }))
vi.stubGlobal('location', { href: 'https://site.example/h5/' })
vi.stubGlobal('navigator', { onLine: true })

it('connects to the chat at the address of the other services, including its path', () => {
  const WebSocket = vi.fn()
  vi.stubGlobal('WebSocket', WebSocket)
  createConnection(() => ({ appKey: 'app', accId: 'im-101', token: 'known' }), async () => {}).enter()
  expect(String(WebSocket.mock.calls[0])).toBe('wss://company.example/services/chat/socket')
})

it('reconnects when the phone wakes up after a night, but not after a short pause', async () => {
  const sockets: FakeSocket[] = []
  const sent: string[] = []
  class FakeSocket {
    static CONNECTING = 0
    readyState = 1
    onmessage = (_: { data: string }) => {}
    close = () => {}
    constructor() {
      sockets.push(this)
    }

    send(text: string) {
      sent.push(JSON.parse(text).name)
      queueMicrotask(() => this.onmessage({ data: JSON.stringify({ id: JSON.parse(text).id, code: '0' }) }))
    }
  }
  vi.stubGlobal('WebSocket', FakeSocket)
  vi.useFakeTimers({ toFake: ['Date'] })
  const connection = createConnection(() => ({ appKey: 'app', accId: 'im-101', token: 'known' }), async () => {})
  await connection.enter()
  for (const ms of [1000, 8 * 3600000]) {
    vi.setSystemTime(Date.now() + ms)
    phone.wake()
    await new Promise(resolve => setTimeout(resolve, 5))
  }
  expect(sockets).toHaveLength(2)

  phone.change({ connected: true, type: 'cellular' })
  await vi.waitFor(() => expect(sent.at(-1), 'tests whether the connection still works').toBe('heartbeat'))
  expect(sockets).toHaveLength(2)

  phone.isHidden = true
  phone.change({ connected: false })
  phone.change({ connected: true })
  await new Promise(resolve => setTimeout(resolve, 5))
  expect(sockets, 'leaves the chat to the user\'s other devices').toHaveLength(2)
  phone.isHidden = false
  phone.wake()
  await vi.waitFor(() => expect(sockets).toHaveLength(3))

  phone.isHidden = true
  phone.change({ connected: false })
  const reply = connection.call('heartbeat', undefined)
  phone.isHidden = false
  expect(await reply, 'still sends what the user has begun to send').toMatchObject({ code: '0' })
})

it('leaves a server that breaks down after each login more and more time, and does not come back together with all other phones', async () => {
  vi.useFakeTimers()
  const attempts: number[] = []
  vi.stubGlobal('WebSocket', class {
    static CONNECTING = 0
    onmessage = (_: { data: string }) => {}
    onclose = () => {}
    close = () => {}
    constructor() {
      attempts.push(Date.now())
    }

    send(text: string) {
      this.onmessage({ data: JSON.stringify({ id: JSON.parse(text).id, code: '0' }) })
      setTimeout(() => this.onclose(), 10)
    }
  })
  const phones = ['im-101', 'im-102', 'im-103']
  phones.forEach(accId => createConnection(() => ({ appKey: 'app', accId, token: 'known' }), async () => {}).enter())
  await vi.advanceTimersByTimeAsync(25000)
  expect(attempts.length / phones.length).toBeLessThan(10)
  expect(new Set(attempts).size).toBeGreaterThan(attempts.length / 2)
})

it('soon tries again after the phone has woken up, however many tries have failed before', async () => {
  vi.useFakeTimers()
  const connect = vi.fn()
  vi.stubGlobal('WebSocket', class {
    static CONNECTING = 0
    onclose = () => {}
    close = () => {}
    send = () => {}
    constructor() {
      connect()
      setTimeout(() => this.onclose(), 10)
    }
  })
  createConnection(() => ({ appKey: 'app', accId: 'im-101', token: 'known' }), async () => {}).enter().catch(() => {})
  await vi.advanceTimersByTimeAsync(600000)
  connect.mockClear()
  phone.wake()
  await vi.advanceTimersByTimeAsync(4000)
  expect(connect.mock.calls.length).toBeGreaterThan(1)
})

it('soon comes back after a connection that has lasted, however many tries have failed before', async () => {
  vi.useFakeTimers()
  const pauses: number[] = []
  let closedAt = Date.now()
  vi.stubGlobal('WebSocket', class {
    static CONNECTING = 0
    onmessage = (_: { data: string }) => {}
    onclose = () => {}
    close = () => void (closedAt = Date.now())
    works = pauses.push(Date.now() - closedAt) > 5
    constructor() {
      setTimeout(() => this.onclose(), this.works ? 12000 : 10)
    }

    send(text: string) {
      if (this.works)
        this.onmessage({ data: JSON.stringify({ id: JSON.parse(text).id, code: '0' }) })
    }
  })
  createConnection(() => ({ appKey: 'app', accId: 'im-101', token: 'known' }), async () => {}).enter().catch(() => {})
  await vi.advanceTimersByTimeAsync(65000)
  expect(pauses[6]).toBeLessThan(2000)
})

it('connects at once when the user tries again while a sign-in hangs', () => {
  vi.useFakeTimers()
  const connect = vi.fn()
  vi.stubGlobal('WebSocket', class {
    static CONNECTING = 0
    close = () => {}
    send = () => {}
    constructor() {
      connect()
    }
  })
  const { enter } = createConnection(() => ({ appKey: 'app', accId: 'im-101', token: 'known' }), async () => {})
  enter().catch(() => {})
  vi.advanceTimersByTime(6000)
  enter().catch(() => {})
  expect(connect).toHaveBeenCalledTimes(2)
})
