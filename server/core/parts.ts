import type { IncomingMessage, ServerResponse } from 'node:http'
import { Buffer } from 'node:buffer'
import { FILE_MOST, readBody } from './body'
import { giveRoom, takeRoom, uploads } from './files'
import { refuse } from './refusal'

/** A file whose parts are still arriving. `parts` is empty at first, so a client that begins files and sends nothing takes no memory. */
interface Started { type: string, size: number, count: number, parts: Buffer[], touched: number }

/** Files whose parts are still arriving, by the file's id. */
const started = new Map<string, Started>()

const MOST_PARTS = 10000
const PATIENCE_MS = 3600000

const sizeOf = (parts: Started['parts']) => parts.reduce((size, part) => size + part.length, 0)

/** Frees the memory of files of which no part has come for an hour. */
function dropForgotten(): void {
  for (const [fileId, { parts, touched }] of started) {
    if (touched < Date.now() - PATIENCE_MS) {
      giveRoom(sizeOf(parts))
      started.delete(fileId)
    }
  }
}

/** Gives an address for each part; whoever knows it may write there. */
export function startParts(fileId: string, type: string, size: number, count: number): string[] {
  if (!Number.isInteger(count) || count < 1 || count > MOST_PARTS)
    refuse('文件分片数量无效')
  dropForgotten()
  started.set(fileId, { type, size, count, parts: [], touched: Date.now() })
  return Array.from({ length: count }, (_, at) => `/files/parts/${fileId}/${at}`)
}

export async function takePart(request: IncomingMessage, response: ServerResponse, { pathname }: URL): Promise<boolean> {
  const [, fileId, number] = pathname.match(/^\/files\/parts\/([^/]+)\/(\d+)$/) ?? []
  if (request.method !== 'PUT' || !fileId)
    return false
  const file = started.get(fileId)
  const at = Number(number)
  if (!file || at >= file.count)
    refuse('没有这个上传', '403')
  const part = await readBody(request, FILE_MOST)
  takeRoom(part.length)
  giveRoom(file.parts[at]?.length ?? 0)
  file.parts[at] = part
  file.touched = Date.now()
  response.writeHead(200).end()
  return true
}

/** False while something is missing; what has arrived stays. */
export function joinParts(fileId: string): boolean {
  const file = started.get(fileId)
  if (!file || sizeOf(file.parts) !== file.size)
    return false
  uploads.set(fileId, { type: file.type, body: Buffer.concat(file.parts.flat()) })
  return started.delete(fileId)
}
