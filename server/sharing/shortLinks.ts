import type { IncomingMessage, ServerResponse } from 'node:http'
import { randomBytes } from 'node:crypto'
import { LimitedMap } from '../core/limitedMap'

const PREFIX = '/s/'
/** The page that each short link opens. It is always on this site. */
const targets = new LimitedMap<string, string>(10000)

export function shorten(url: string): string | undefined {
  if (!URL.canParse(url) || !/^https?:$/.test(new URL(url).protocol))
    return
  const { origin, pathname, search, hash } = new URL(url)
  const code = randomBytes(6).toString('base64url')
  targets.set(code, pathname.replace(/^\/+/, '/') + search + hash)
  return origin + PREFIX + code
}

export async function followShortLink({ method }: IncomingMessage, response: ServerResponse, { pathname }: URL): Promise<boolean> {
  if (method !== 'GET' || !pathname.startsWith(PREFIX))
    return false
  const target = targets.get(pathname.slice(PREFIX.length))
  if (target)
    response.writeHead(302, { Location: target }).end()
  else
    response.writeHead(404, { 'Content-Type': 'text/plain; charset=utf-8' }).end('链接已失效')
  return true
}
