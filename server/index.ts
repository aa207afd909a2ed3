import type { IncomingMessage, ServerResponse } from 'node:http'
import { sendFile } from './core/files'
import { answerRequest, reply } from './core/http'
import { takePart } from './core/parts'
import { refusalOf } from './core/refusal'
import { addressOf } from './core/wall'
import { streamShared } from './sharing/sharedSound'
import { followShortLink } from './sharing/shortLinks'

import.meta.glob('./*/answers/*.ts', { eager: true })

export { openSocket } from './chat/socket'
export { guard } from './core/wall'

const visitors = [sendFile, takePart, followShortLink, streamShared, answerRequest]

/** False: not for the back end. Whatever goes wrong is answered here. */
export async function handle(request: IncomingMessage, response: ServerResponse): Promise<boolean> {
  try {
    const address = addressOf(request)
    for (const visitor of visitors) {
      if (await visitor(request, response, address))
        return true
    }
    return false
  }
  catch (error) {
    const refusal = refusalOf(`${request.method} ${request.url}`, error)
    if (response.headersSent)
      response.destroy()
    else
      reply(response, Number(refusal.code) >= 400 ? Number(refusal.code) : 400, refusal)
    return true
  }
}
