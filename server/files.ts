import type { IncomingMessage, ServerResponse } from 'node:http'
import { readFile } from 'node:fs/promises'
import { extname, normalize } from 'node:path'
import { fileURLToPath } from 'node:url'

const folder = fileURLToPath(new URL('./files/', import.meta.url))
const types: Record<string, string> = {
  '.svg': 'image/svg+xml',
  '.png': 'image/png',
  '.jpg': 'image/jpeg',
  '.jpeg': 'image/jpeg',
  '.gif': 'image/gif',
  '.webp': 'image/webp',
  '.pdf': 'application/pdf',
  '.mp3': 'audio/mpeg',
  '.m4a': 'audio/mp4',
  '.webm': 'audio/webm',
  '.mp4': 'video/mp4',
  '.m3u8': 'application/vnd.apple.mpegurl',
  '.html': 'text/html; charset=utf-8',
}

export interface MediaFile { type: string, body: Buffer }

/** What users upload, by the file's id; gone with the process. */
export const uploads = new Map<string, MediaFile>()
export const uploadUrl = (id: string) => `/files/uploads/${id}`

export const typeOf = (name: string) => types[extname(name).toLowerCase()] ?? 'application/octet-stream'

async function find(path: string): Promise<MediaFile | undefined> {
  const [, uploadId] = path.match(/^uploads\/(.+)$/) ?? []
  if (uploadId)
    return uploads.get(uploadId)
  const body = await readFile(folder + normalize(`/${path}`)).catch(() => undefined)
  return body && { body, type: typeOf(path) }
}

/** Players seek by asking for a range of bytes. */
export async function sendFile(request: IncomingMessage, response: ServerResponse): Promise<boolean> {
  const { pathname, searchParams } = new URL(request.url!, 'http://local')
  if (request.method !== 'GET' || !pathname.startsWith('/files/'))
    return false
  const file = await find(decodeURIComponent(pathname.slice('/files/'.length)))
  if (!file) {
    response.writeHead(404).end()
    return true
  }
  // "?times=60" makes a recording of hours from one of minutes.
  const body = Buffer.alloc(file.body.length * Number(searchParams.get('times') ?? 1), file.body)
  const size = body.length
  const headers = { 'Content-Type': file.type, 'Accept-Ranges': 'bytes', 'Cache-Control': 'max-age=3600' }
  const [, from, to] = request.headers.range?.match(/^bytes=(\d*)-(\d*)$/) ?? []
  if (!from && !to) {
    response.writeHead(200, { ...headers, 'Content-Length': size }).end(body)
    return true
  }
  const start = from ? Number(from) : size - Number(to)
  const end = Math.min(from && to ? Number(to) : size - 1, size - 1)
  if (start < 0 || start > end) {
    response.writeHead(416, { 'Content-Range': `bytes */${size}` }).end()
    return true
  }
  response.writeHead(206, { ...headers, 'Content-Range': `bytes ${start}-${end}/${size}`, 'Content-Length': end - start + 1 })
  response.end(body.subarray(start, end + 1))
  return true
}
