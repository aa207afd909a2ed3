import type { IncomingMessage, ServerResponse } from 'node:http'
import { sendFile } from './files'
import { answerRequest, reply } from './http'
import { takePart } from './parts'
import { refusalOf } from './refusal'
import { streamShared } from './sharedSound'
import { followShortLink } from './shortLinks'
import { addressOf } from './wall'

import.meta.glob('./answers/*.ts', { eager: true })

export { openSocket } from './chat/socket'
export { guard } from './wall'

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
