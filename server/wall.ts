import type { IncomingMessage, Server } from 'node:http'
import type { Duplex } from 'node:stream'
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

/** Stands before all who listen to the server: an address that throws where they read it, or a line that breaks, would end the process. */
export function guard(server: Server): void {
  const clean = (request: IncomingMessage) => {
    if (!readAddress(request.url))
      request.url = UNREADABLE
  }
  server.prependListener('request', clean)
  server.prependListener('upgrade', (request: IncomingMessage, socket: Duplex) => {
    clean(request)
    socket.on('error', () => socket.destroy())
  })
}
