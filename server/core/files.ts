import type { IncomingMessage, ServerResponse } from 'node:http'
import { Buffer } from 'node:buffer'
import { readFile } from 'node:fs/promises'
import { extname, normalize } from 'node:path'
import { Readable } from 'node:stream'
import { pipeline } from 'node:stream/promises'
import { fileURLToPath } from 'node:url'
import { newId, refuse } from './http'

const folder = fileURLToPath(new URL('../files/', import.meta.url))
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

/** `body` is repeated until `size` bytes are sent, so a recording of hours needs no more memory than one of minutes. */
export interface MediaFile { type: string, body: Buffer, start?: number, size?: number }

/** Uploaded and generated files, by their ids. They are lost when the process ends. */
export const uploads = new Map<string, MediaFile>()
export const uploadUrl = (id: string) => `/files/uploads/${id}`

const MAX_TOTAL_BYTES = 2 ** 30
let usedBytes = 0

/** Called before an upload is kept in memory. Refuses if the memory for uploads is full. */
export function reserveMemory(bytes: number): void {
  if (usedBytes + bytes > MAX_TOTAL_BYTES)
    refuse('存储空间不足', '507')
  usedBytes += bytes
}
export const releaseMemory = (bytes: number) => void (usedBytes -= bytes)

/** `ending` becomes the end of the file's name, which users see when they save the file. */
export async function saveUpload(file: Blob, type: string, ending = ''): Promise<string> {
  reserveMemory(file.size)
  const id = newId() + ending
  uploads.set(id, { type, body: Buffer.from(await file.arrayBuffer()) })
  return id
}

export const getMimeType = (name: string) => types[extname(name).toLowerCase()] ?? 'application/octet-stream'

async function find(path: string): Promise<MediaFile | undefined> {
  const [, uploadId] = path.match(/^uploads\/(.+)$/) ?? []
  if (uploadId)
    return uploads.get(uploadId)
  const body = await readFile(folder + normalize(`/${path}`)).catch(() => undefined)
  return body && { body, type: getMimeType(path) }
}

/**
 * Users may upload files with scripts; the sandbox keeps browsers from running them here.
 * PDFs are sent without it, because browsers show no PDF in a sandbox. Their scripts can't leave the PDF viewer.
 */
const getSecurityHeaders = (path: string, type: string) => path.startsWith('uploads/') && { 'X-Content-Type-Options': 'nosniff', ...type !== 'application/pdf' && { 'Content-Security-Policy': 'sandbox' } }

const MAX_REPEATS = 1000

function* bytesOf({ body, start = 0 }: MediaFile, from: number, to: number) {
  for (let at = from; at < to;) {
    const begin = (start + at) % body.length
    const piece = body.subarray(begin, begin + to - at)
    yield piece
    at += piece.length
  }
}

/** Players seek by asking for a range of bytes. */
export async function sendFile(request: IncomingMessage, response: ServerResponse, { pathname, searchParams }: URL): Promise<boolean> {
  if (request.method !== 'GET' || !pathname.startsWith('/files/'))
    return false
  const path = decodeURIComponent(pathname.slice('/files/'.length))
  const file = await find(path)
  if (!file) {
    response.writeHead(404).end()
    return true
  }
  // "?times=60" sends the file 60 times in a row, so that a short recording becomes a long one.
  const times = Math.min(Math.max(Math.trunc(Number(searchParams.get('times'))) || 1, 1), MAX_REPEATS)
  const size = (file.size ?? file.body.length) * times
  const headers = { 'Content-Type': file.type, 'Accept-Ranges': 'bytes', 'Cache-Control': 'max-age=3600', ...getSecurityHeaders(path, file.type) }
  const send = (from: number, to: number) => void pipeline(Readable.from(bytesOf(file, from, to)), response).catch(() => response.destroy())

  const [, from, to] = request.headers.range?.match(/^bytes=(\d*)-(\d*)$/) ?? []
  if (!from && !to) {
    response.writeHead(200, { ...headers, 'Content-Length': size })
    send(0, size)
    return true
  }
  const start = from ? Number(from) : size - Number(to)
  const end = Math.min(from && to ? Number(to) : size - 1, size - 1)
  if (start < 0 || start > end) {
    response.writeHead(416, { 'Content-Range': `bytes */${size}` }).end()
    return true
  }
  response.writeHead(206, { ...headers, 'Content-Range': `bytes ${start}-${end}/${size}`, 'Content-Length': end - start + 1 })
  send(start, end + 1)
  return true
}
