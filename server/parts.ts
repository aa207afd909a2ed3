import type { IncomingMessage, ServerResponse } from 'node:http'
import { uploads } from './files'
import { readBody } from './http'

interface Started { type: string, size: number, parts: Buffer[] }

/** Files whose parts are still arriving, by the file's id. */
const started = new Map<string, Started>()

/** Gives an address for each part; whoever knows it may write there. */
export function startParts(fileId: string, type: string, size: number, count: number): string[] {
  started.set(fileId, { type, size, parts: [] })
  return Array.from({ length: count }, (_, at) => `/files/parts/${fileId}/${at}`)
}

export async function takePart(request: IncomingMessage, response: ServerResponse): Promise<boolean> {
  const [, fileId, at] = request.url!.match(/^\/files\/parts\/([^/]+)\/(\d+)$/) ?? []
  if (request.method !== 'PUT' || !fileId)
    return false
  const file = started.get(fileId)
  if (file)
    file.parts[Number(at)] = await readBody(request)
  response.writeHead(file ? 200 : 403).end()
  return true
}

/** False while something is missing; what has arrived stays. */
export function joinParts(fileId: string): boolean {
  const file = started.get(fileId)
  const body = Buffer.concat(file?.parts.filter(Boolean) ?? [])
  if (!file || body.length !== file.size)
    return false
  uploads.set(fileId, { type: file.type, body })
  return started.delete(fileId)
}
