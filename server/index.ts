import type { IncomingMessage, ServerResponse } from 'node:http'
import { sendFile } from './core/files'
import { answerRequest, sendJson } from './core/http'
import { receivePart } from './core/multipartUploads'
import { toErrorEnvelope } from './core/refusal'
import { getRequestUrl } from './core/wall'
import { redirectToSound } from './sharing/sharedSound'
import { followShortLink } from './sharing/shortLinks'

import.meta.glob('./*/answers/*.ts', { eager: true })

export { openSocket } from './chat/socket'
export { protectServer } from './core/wall'

const handlers = [sendFile, receivePart, followShortLink, redirectToSound, answerRequest]

/** Returns false if the request isn't for the back end. Errors are answered here, too. */
export async function handle(request: IncomingMessage, response: ServerResponse): Promise<boolean> {
  try {
    const address = getRequestUrl(request)
    for (const handler of handlers) {
      if (await handler(request, response, address))
        return true
    }
    return false
  }
  catch (error) {
    const refusal = toErrorEnvelope(`${request.method} ${request.url}`, error)
    if (response.headersSent)
      response.destroy()
    else
      sendJson(response, Number(refusal.code) >= 400 ? Number(refusal.code) : 400, refusal)
    return true
  }
}
