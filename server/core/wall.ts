import type { IncomingMessage, Server } from 'node:http'
import type { Duplex } from 'node:stream'
import { WebSocketServer } from 'ws'
import { refuse } from './refusal'

/** Replaces an address that can't be read: all listeners can read this one, and `getRequestUrl` refuses it. */
const UNREADABLE = '/%'

function parseUrl(text = ''): URL | undefined {
  try {
    const address = new URL(text, 'http://local')
    decodeURIComponent(address.pathname)
    return address
  }
  catch {}
}

export const getRequestUrl = ({ url }: IncomingMessage): URL => parseUrl(url) ?? refuse('无法读取请求地址', '400')

/** Open pages use this protocol to ask whether the development server is back. If Vite answered, a broken frame would end the process. */
const PING = 'vite-ping'
const pings = new WebSocketServer({ noServer: true })

/** Runs before all other listeners of the server: an address that they can't read, or a connection that breaks, would end the process. */
export function protectServer(server: Server): void {
  const clean = (request: IncomingMessage) => {
    if (!parseUrl(request.url))
      request.url = UNREADABLE
  }
  server.prependListener('request', clean)
  server.prependListener('upgrade', (request: IncomingMessage, socket: Duplex, head: Buffer) => {
    clean(request)
    socket.on('error', () => socket.destroy())
    if (request.headers['sec-websocket-protocol'] === PING) {
      // No other listener may answer this request again.
      request.url = UNREADABLE
      pings.handleUpgrade(request, socket, head, client => client.on('error', () => client.terminate()).close(1000))
    }
  })
}
