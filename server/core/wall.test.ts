import type { AddressInfo, Socket } from 'node:net'
import { Buffer } from 'node:buffer'
import { connect } from 'node:net'
import { setTimeout as wait } from 'node:timers/promises'
import { createServer } from 'vite'
import { afterAll, beforeAll, describe, expect, it } from 'vitest'
import { WebSocket } from 'ws'
import { getVisitTimeApi } from '@/api/analyticsDetail'
import { CHAT_PATH, uploadMedia } from '@/api/chat'
import { customerGroupCount } from '@/api/customer'
import { addDays, toDay } from '@/utils/day'
import { DEMO_PASSWORD } from '../account/people'
import { localBackend } from '../plugin'
import { joinSound } from '../recordings/joinSound'
import { asUser } from './asUser'

/** The development server of `npm start`: it listens at the same address as the back end, so it is tested, too. */
let port: number
const vite = await createServer({ configFile: false, logLevel: 'silent', optimizeDeps: { noDiscovery: true }, plugins: [localBackend()], server: { port: 0, host: '127.0.0.1', watch: null } })
beforeAll(async () => {
  await vite.listen()
  port = (vite.httpServer!.address() as AddressInfo).port
})
afterAll(() => vite.close())

const first = (socket: Socket | WebSocket, ...names: string[]) => new Promise(resolve => names.forEach(name => socket.once(name, resolve)))

/** Sends these bytes and returns the first line of the server's answer; empty if no answer comes. */
async function send(head: string, body: string | Buffer = '', patience = 10000) {
  const socket = connect(port, '127.0.0.1')
  let answer = ''
  socket.on('data', data => answer += data).on('error', () => {})
  socket.write(`${head}\r\nHost: localhost\r\n\r\n`)
  socket.write(body)
  await Promise.race([first(socket, 'data', 'close'), wait(patience)])
  socket.resetAndDestroy()
  return answer.split('\r\n')[0]
}

async function sendToChat(frame: string) {
  const socket = new WebSocket(`ws://127.0.0.1:${port}${CHAT_PATH}`)
  await first(socket, 'open')
  socket.send(frame)
  await first(socket, 'message', 'close')
  socket.terminate()
}

/** Sends a frame to the development server's own WebSocket. */
async function sendToVite(frame: string) {
  const socket = new WebSocket(`ws://127.0.0.1:${port}`, 'vite-hmr')
  await first(socket, 'open')
  socket.send(frame)
  socket.close()
  await first(socket, 'close')
}

const UPGRADE = 'Connection: Upgrade\r\nUpgrade: websocket\r\nSec-WebSocket-Version: 13\r\nSec-WebSocket-Key: dGhlIHNhbXBsZSBub25jZQ=='
const deep = (levels: number) => '['.repeat(levels) + ']'.repeat(levels)

it('keeps running after malformed or very large requests', { timeout: 30000 }, async () => {
  const before = process.memoryUsage().rss
  const answers = [
    await send(`GET // HTTP/1.1\r\n${UPGRADE}`),
    await send(`GET /elsewhere HTTP/1.1\r\n${UPGRADE}`),
    await send('GET http://[ HTTP/1.1'),
    await send('GET /files/%ff HTTP/1.1'),
    await send('GET /files/speech.mp3?times=70000 HTTP/1.1\r\nRange: bytes=0-1'),
    await send('POST /login HTTP/1.1\r\nContent-Length: 100000000', Buffer.alloc(100000000)),
    await send('POST /login HTTP/1.1\r\nContent-Length: 200000', deep(100000)),
    await send('POST /login HTTP/1.1\r\nContent-Length: 200000', '{"half', 200),
  ]
  expect(answers).toEqual(['', '', 'HTTP/1.1 400 Bad Request', 'HTTP/1.1 400 Bad Request', 'HTTP/1.1 206 Partial Content', 'HTTP/1.1 200 OK', 'HTTP/1.1 200 OK', ''])
  expect(await send(`GET / HTTP/1.1\r\n${UPGRADE}\r\nSec-WebSocket-Protocol: vite-ping`, Buffer.from([0xC2, 0x81]))).toBe('HTTP/1.1 101 Switching Protocols')
  for (const frame of ['{"id":1,"name":{"toString":1}}', `{"id":${deep(100000)},"name":"login"}`, 'null', '{"id":1,"name":"login"}'])
    await sendToChat(frame)
  await sendToVite('{"type":"custom","event":"vite:invalidate"}')

  const reply = await fetch(`http://127.0.0.1:${port}/login`, { method: 'POST', body: deep(100) })
  expect(await reply.json()).toMatchObject({ code: '400', data: null })
  expect(process.memoryUsage().rss - before).toBeLessThan(300 * 2 ** 20)
})

describe('answers quickly', { timeout: 10000 }, () => {
  const ids = Array.from({ length: 200000 }, () => '2')
  const period = { dateType: 'day', startTime: `${toDay()} 00:00:00`, endTime: `${addDays(toDay(), -1)} 23:59:59`, config: '{}', customerParam: null, visitType: 'all', direction: 'left', offset: 1e6, size: 1 }

  it('for a period that ends before it begins', async () => {
    const manager = await asUser('13600002104')
    expect(await manager(getVisitTimeApi, period as never)).toMatchObject({ hasMore: false, content: [] })
  })

  it('when one request names the same group 200,000 times', async () => {
    const manager = await asUser('13600002104')
    const { groupCounts } = await manager(customerGroupCount, { groupIds: ids } as never)
    expect(Object.keys(groupCounts)).toEqual(['2'])
    await manager(customerGroupCount, { groupIds: ['0'], tempCondition: { groupIds: ids, conditions: [] } } as never)
  })

  it('when an upload form contains nearly a million files', async () => {
    const post = async (path: string, body: string, headers = {}) =>
      await (await fetch(`http://127.0.0.1:${port}${path}`, { method: 'POST', headers, body })).json()
    const { data: token } = await post('/login', JSON.stringify({ username: '13600002085', password: DEMO_PASSWORD }))
    const part = '--b\r\nContent-Disposition: form-data; name="a"; filename="a"\r\n\r\n\r\n'
    for (const [boundary, count] of [['b', 9e5], ['"b"', 9]] as const) {
      const form = { 'X-Auth-Token': token, 'Content-Type': `multipart/form-data; boundary=${boundary}` }
      expect(await post(uploadMedia.path, `${part.repeat(count)}--b--`, form)).toMatchObject({ msg: '无法读取上传内容' })
    }
  })

  it('when a file uploaded as a recording contains no sound', () => {
    const [first, ...others] = [1, 6e7].map(size => ({ type: 'audio/webm', body: Buffer.alloc(size, 0x80) }))
    expect(joinSound([first!, ...others])).toBe(first)
  })
})
