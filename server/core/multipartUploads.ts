import type { IncomingMessage, ServerResponse } from 'node:http'
import { Buffer } from 'node:buffer'
import { MAX_FILE_BYTES, readBody } from './body'
import { releaseMemory, reserveMemory, uploads } from './files'
import { refuse } from './refusal'

/** A file whose parts are still arriving. `parts` is empty at first, so a client that begins files and sends nothing takes no memory. */
interface MultipartUpload { type: string, size: number, count: number, parts: Buffer[], touched: number }

/** Files whose parts are still arriving, by the file's id. */
const multipartUploads = new Map<string, MultipartUpload>()

const MAX_PARTS = 10000
const UPLOAD_TIMEOUT_MS = 3600000

const sizeOf = (parts: MultipartUpload['parts']) => parts.reduce((size, part) => size + part.length, 0)

/** Frees the memory of files that have received no part for an hour. */
function removeStaleUploads(): void {
  for (const [fileId, { parts, touched }] of multipartUploads) {
    if (touched < Date.now() - UPLOAD_TIMEOUT_MS) {
      releaseMemory(sizeOf(parts))
      multipartUploads.delete(fileId)
    }
  }
}

/** Returns an upload address for each part. No login is needed to upload to it. */
export function startMultipartUpload(fileId: string, type: string, size: number, count: number): string[] {
  if (!Number.isInteger(count) || count < 1 || count > MAX_PARTS)
    refuse('文件分片数量无效')
  removeStaleUploads()
  multipartUploads.set(fileId, { type, size, count, parts: [], touched: Date.now() })
  return Array.from({ length: count }, (_, at) => `/files/parts/${fileId}/${at}`)
}

export async function receivePart(request: IncomingMessage, response: ServerResponse, { pathname }: URL): Promise<boolean> {
  const [, fileId, number] = pathname.match(/^\/files\/parts\/([^/]+)\/(\d+)$/) ?? []
  if (request.method !== 'PUT' || !fileId)
    return false
  const file = multipartUploads.get(fileId)
  const at = Number(number)
  if (!file || at >= file.count)
    refuse('上传已失效，请重新上传', '403')
  const part = await readBody(request, MAX_FILE_BYTES)
  reserveMemory(part.length)
  releaseMemory(file.parts[at]?.length ?? 0)
  file.parts[at] = part
  file.touched = Date.now()
  response.writeHead(200).end()
  return true
}

/** Returns false while parts are missing, and keeps those that have arrived. */
export function joinParts(fileId: string): boolean {
  const file = multipartUploads.get(fileId)
  if (!file || sizeOf(file.parts) !== file.size)
    return false
  uploads.set(fileId, { type: file.type, body: Buffer.concat(file.parts.flat()) })
  return multipartUploads.delete(fileId)
}
