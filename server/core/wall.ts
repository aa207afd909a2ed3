import type { IncomingMessage, Server } from 'node:http'
import type { Duplex } from 'node:stream'
import { WebSocketServer } from 'ws'
import { refuse } from './refusal'

/** Every reader gets through this address, and `addressOf` refuses it. */
const UNREADABLE = '/%'

function readAddress(text = ''): URL | undefined {
  try {
    const address = new URL(text, 'http://local')
    decodeURIComponent(address.pathname)
    return address
  }
  catch {}
}

export const addressOf = ({ url }: IncomingMessage): URL => readAddress(url) ?? refuse('无法读取请求地址', '400')

/** Open pages ask in this way whether the server is back. Vite's own answer does not survive a broken frame. */
const PING = 'vite-ping'
const pings = new WebSocketServer({ noServer: true })

/** Stands before all who listen to the server: an address that throws where they read it, or a line that breaks, would end the process. */
export function guard(server: Server): void {
  const clean = (request: IncomingMessage) => {
    if (!readAddress(request.url))
      request.url = UNREADABLE
  }
  server.prependListener('request', clean)
  server.prependListener('upgrade', (request: IncomingMessage, socket: Duplex, head: Buffer) => {
    clean(request)
    socket.on('error', () => socket.destroy())
    if (request.headers['sec-websocket-protocol'] === PING) {
      // So that nobody answers it again.
      request.url = UNREADABLE
      pings.handleUpgrade(request, socket, head, line => line.on('error', () => line.terminate()).close(1000))
    }
  })
}
