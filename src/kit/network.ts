import type { LocalFile } from './files'
import { createHook } from './events'
import { toFile } from './files'
import { isNative } from './native'
import { withQuery } from './query'

export interface Answer { status: number, data: unknown }
export interface Failure { code?: string, message: string }
type Headers = Record<string, string>

interface Transfer {
  method: string
  url: string
  headers?: Headers
  body?: XMLHttpRequestBodyInit | null
  timeout?: number
  type?: XMLHttpRequestResponseType
  onProgress?: (share: number) => void
}

const TIMEOUT = 60000

/** Every HTTP status is an answer; only a missing answer rejects. */
function transfer({ method, url, headers = {}, body = null, timeout = TIMEOUT, type = '', onProgress }: Transfer): Promise<{ status: number, response: any }> {
  return new Promise((resolve, reject) => {
    const request = new XMLHttpRequest()
    const fail = (message: string) => () => reject({ message } satisfies Failure)
    request.open(method, url)
    request.responseType = type
    request.timeout = timeout
    Object.entries(headers).forEach(([name, value]) => request.setRequestHeader(name, value))
    request.onload = () => resolve({ status: request.status, response: request.response })
    request.onerror = fail('network error')
    request.ontimeout = fail('timeout')
    request.onabort = fail('aborted')
    if (onProgress)
      request.upload.onprogress = ({ loaded, total }) => onProgress(total ? loaded / total : 0)
    request.send(body)
  })
}

function parsed(text: unknown): unknown {
  try {
    return JSON.parse(text as string)
  }
  catch {
    return text
  }
}

export interface Request { url: string, method: string, headers?: Headers, data?: unknown, timeout?: number }

/** GET data goes into the query; other methods send JSON, bare lists too. */
export async function send({ url, method, headers, data, timeout }: Request): Promise<Answer> {
  const isGet = method === 'GET'
  const address = isGet ? withQuery(url, data as object) : url
  if (isNative)
    return sendFromPhone({ url: address, method, headers, data: isGet ? undefined : data, timeout })
  const { status, response } = await transfer({
    method,
    url: address,
    headers: isGet ? headers : { 'Content-Type': 'application/json', ...headers },
    body: isGet ? null : JSON.stringify(data),
    timeout,
  })
  return { status, data: parsed(response) }
}

/** Past the web view, whose cross-origin rules the servers do not know. */
async function sendFromPhone({ url, method, headers, data, timeout = TIMEOUT }: Request): Promise<Answer> {
  const { CapacitorHttp } = await import('@capacitor/core')
  const { status, data: answer } = await CapacitorHttp.request({
    url,
    method,
    data,
    headers: { 'Content-Type': 'application/json', ...headers },
    connectTimeout: timeout,
    readTimeout: timeout,
  })
  return { status, data: typeof answer === 'string' ? parsed(answer) : answer }
}

export interface Upload { url: string, file: LocalFile, field: string, form?: Record<string, string>, headers?: Headers, onProgress?: (share: number) => void }

export async function upload({ url, file, field, form = {}, headers, onProgress }: Upload): Promise<Answer> {
  const body = new FormData()
  Object.entries(form).forEach(([name, value]) => body.append(name, value))
  body.append(field, await file.slice(0, file.size), file.name)
  const { status, response } = await transfer({ method: 'POST', url, headers, body, onProgress })
  return { status, data: parsed(response) }
}

export async function putPart(url: string, part: Blob, headers?: Headers): Promise<Answer> {
  const { status, response } = await transfer({ method: 'PUT', url, headers, body: part })
  return { status, data: parsed(response) }
}

export async function download(url: string): Promise<LocalFile> {
  const { status, response } = await transfer({ method: 'GET', url, type: 'blob' })
  if (status >= 400)
    throw { code: String(status), message: 'download refused' } satisfies Failure
  return toFile(response, decodeURIComponent(new URL(url, location.href).pathname.split('/').pop()!))
}

// ── Which network ───────────────────────────────────────────────────────────

export type NetworkType = 'none' | 'wifi' | 'cellular' | 'unknown'
interface NetworkState { connected: boolean, type: NetworkType }

const changed = createHook<[NetworkState]>()
export const onNetwork = changed.on

export async function networkType(): Promise<NetworkType> {
  if (isNative)
    return (await (await import('@capacitor/network')).Network.getStatus()).connectionType
  return navigator.onLine ? 'unknown' : 'none'
}

export async function watchNetwork(): Promise<void> {
  if (isNative) {
    const { Network } = await import('@capacitor/network')
    Network.addListener('networkStatusChange', ({ connected, connectionType: type }) => changed.run({ connected, type }))
    return
  }
  window.addEventListener('online', () => changed.run({ connected: true, type: 'unknown' }))
  window.addEventListener('offline', () => changed.run({ connected: false, type: 'none' }))
}
