import type { IncomingMessage } from 'node:http'
import { Buffer } from 'node:buffer'
import { refuse } from './refusal'

const MIB = 2 ** 20
/** Size limits: for a file or one part of a file, and for a text. */
export const MAX_FILE_BYTES = 64 * MIB
export const MAX_TEXT_BYTES = MIB
/** The limit for requests without a login. It is lower, because the back end keeps some of these texts. */
export const MAX_ANONYMOUS_BYTES = MIB / 16

export async function readBody(request: IncomingMessage, maxBytes: number): Promise<Buffer<ArrayBuffer>> {
  const chunks: Buffer[] = []
  let size = 0
  try {
    for await (const chunk of request.iterator({ destroyOnReturn: false })) {
      size += chunk.length
      if (size > maxBytes)
        break
      chunks.push(chunk)
    }
  }
  catch {
    refuse('传输中断', '400')
  }
  if (size <= maxBytes)
    return Buffer.concat(chunks)
  // Reads the rest without keeping it: a client that is still sending wouldn't receive the refusal.
  request.resume()
  refuse('内容过大', '413')
}

/** Far deeper than any request needs. `JSON.parse` reads values that are thousands of levels deep, but `JSON.stringify` fails on them. */
const MAX_DEPTH = 50
function isDeep(value: unknown, left = MAX_DEPTH): boolean {
  if (typeof value !== 'object' || value === null)
    return false
  return !left || Object.values(value).some(part => isDeep(part, left - 1))
}

/** Parses the JSON text that a client has sent. Refuses text that is invalid or nested too deeply. */
export function parseRequest(text: string): unknown {
  let value: unknown
  try {
    value = JSON.parse(text)
  }
  catch {
    refuse('无法读取请求内容', '400')
  }
  return isDeep(value) ? refuse('请求内容嵌套过深', '400') : value
}
