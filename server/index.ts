import type { IncomingMessage, ServerResponse } from 'node:http'
import { sendFile } from './files'
import { answerRequest } from './http'
import { takePart } from './parts'
import { followShortLink } from './shortLinks'

import.meta.glob('./answers/*.ts', { eager: true })

export { openSocket } from './chat/socket'

/** False: not for the back end. */
export async function handle(request: IncomingMessage, response: ServerResponse): Promise<boolean> {
  return await sendFile(request, response) || await takePart(request, response) || await followShortLink(request, response) || await answerRequest(request, response)
}
