import type { LocalFile } from './files'
import { createEventHook } from './events'
import { isNative } from './native'
import { withQuery } from './query'
import { TIMED_OUT, withTimeout } from './timeout'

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
  /** A file is sent or fetched. The whole transfer has no time limit: `timeout` counts from the last byte that was transferred. */
  isFile?: true
  onProgress?: (share: number) => void
}

const TIMEOUT_MS = 60000
export const isTimeout = (reason: unknown) => /time(?:d )?-?out/i.test(String((reason as Partial<Failure>)?.message ?? reason))

/** Resolves with every HTTP status. Rejects only if there is no answer. */
export function transfer({ method, url, headers = {}, body = null, timeout = TIMEOUT_MS, type = '', isFile, onProgress = () => {} }: Transfer): Promise<Answer> {
  return new Promise((resolve, reject) => {
    const request = new XMLHttpRequest()
    const fail = (message: string) => () => reject({ message } satisfies Failure)
    request.open(method, url)
    request.responseType = type
    let silence: ReturnType<typeof setTimeout>
    const restartTimeout = () => {
      clearTimeout(silence)
      silence = setTimeout(() => {
        reject({ message: TIMED_OUT } satisfies Failure)
        request.abort()
      }, timeout)
    }
    if (isFile) {
      restartTimeout()
      request.onprogress = restartTimeout
      request.onloadend = () => clearTimeout(silence)
      request.upload.onprogress = ({ loaded, total }) => {
        restartTimeout()
        onProgress(total ? loaded / total : 0)
      }
    }
    else {
      request.timeout = timeout
    }
    Object.entries(headers).forEach(([name, value]) => request.setRequestHeader(name, value))
    request.onload = () => resolve({ status: request.status, data: request.response })
    request.onerror = fail('网络错误')
    request.ontimeout = fail(TIMED_OUT)
    request.onabort = fail('aborted')
    request.send(body)
  })
}

/**
 * Servers leave out what they do not know, or send null. Here null becomes undefined, so that default values apply in both cases.
 * Some servers send ids as numbers. Here they become strings, as in queries.
 */
export function normalizeData(value: unknown, name = ''): unknown {
  if (value === null)
    return undefined
  if (typeof value === 'number' && /^ids?$|I[dD]s?$/.test(name))
    return String(value)
  if (typeof value !== 'object')
    return value
  if (Array.isArray(value))
    return value.map(entry => normalizeData(entry, name))
  const normalized: Record<string, unknown> = {}
  for (const [name, part] of Object.entries(value!)) {
    if (part !== null)
      normalized[name] = normalizeData(part, name)
  }
  return normalized
}

/** A body that is not JSON stays a string. On phones, JSON arrives already parsed. */
function parse({ status, data }: Answer): Answer {
  try {
    return { status, data: normalizeData(typeof data === 'string' ? JSON.parse(data) : data) }
  }
  catch {
    return { status, data }
  }
}

/** On a phone the app cannot see how much of a file has been sent. So the time limit grows with the size of the file: at least this many bytes must go out each second. */
const MIN_BYTES_PER_SECOND = 5000
const getUploadTimeout = (bytes: number) => TIMEOUT_MS + bytes / MIN_BYTES_PER_SECOND * 1000

export interface Request { url: string, method: string, headers?: Headers, data?: unknown, timeout?: number }

/** Requests on phones. A phone has one time limit for connecting and one for the answer, and some phones ignore both: so `withTimeout` limits the whole request. */
const phone = () => import('./phoneHttp')

/** A GET sends `data` in the query, and other methods send it as JSON. */
export async function send({ url, method, headers, data, timeout = TIMEOUT_MS }: Request): Promise<Answer> {
  const isGet = method === 'GET'
  const href = isGet ? withQuery(url, data as object) : url
  if (isNative)
    return parse(await withTimeout(timeout, (await phone()).send({ url: href, method, headers, data: isGet ? undefined : data, timeout })))
  return parse(await transfer({
    method,
    url: href,
    headers: isGet ? headers : { 'Content-Type': 'application/json', ...headers },
    body: isGet ? null : JSON.stringify(data),
    timeout,
  }))
}

export interface Upload {
  url: string
  file: LocalFile
  field: string
  form?: Record<string, string>
  headers?: Headers
  onProgress?: (share: number) => void
}

export async function upload(options: Upload): Promise<Answer> {
  const { url, file, field, form = {}, headers, onProgress } = options
  if (isNative)
    return parse(await withTimeout(getUploadTimeout(file.size), (await phone()).upload(options)))
  const body = new FormData()
  Object.entries(form).forEach(([name, value]) => body.append(name, value))
  body.append(field, await file.slice(0, file.size), file.name)
  return parse(await transfer({ method: 'POST', url, headers, body, isFile: true, onProgress }))
}

/** Sends a part of a file to a signed address, which refuses headers that it was not signed for. `slice()` drops the part's type, or the browser would send it as a header. */
export async function putPart(url: string, part: Blob, headers?: Headers): Promise<Answer> {
  if (isNative)
    return parse(await withTimeout(getUploadTimeout(part.size), (await phone()).putPart(url, part, headers)))
  return parse(await transfer({ method: 'PUT', url, headers, body: part.slice(), isFile: true }))
}

/** Fetches a picture again in place of the browser's cached copy. That copy comes from an `<img>`, and often lacks the CORS headers without which a script cannot read it. */
export const refreshCachedFile = (url: string) => withTimeout(15000, fetch(url, { cache: 'reload' }).then(answer => answer.blob()))

export const download = async (url: string) => (await import('./download')).download(url)

// ── Which network ───────────────────────────────────────────────────────────

export type NetworkType = 'none' | 'wifi' | 'cellular' | 'unknown'
interface NetworkState { connected: boolean, type: NetworkType }

const changed = createEventHook<[NetworkState]>()
export const onNetworkChange = changed.on

/** Whether the server of this page answers. A computer without a network still reaches a server that runs on itself. */
export const canReachServer = () => withTimeout(5000, fetch(location.pathname, { method: 'HEAD', cache: 'no-store' })).then(({ ok }) => ok, () => false)

export async function getNetworkType(): Promise<NetworkType> {
  if (isNative)
    return (await (await import('@capacitor/network')).Network.getStatus()).connectionType
  return navigator.onLine || await canReachServer() ? 'unknown' : 'none'
}

export async function watchNetwork(): Promise<void> {
  if (isNative) {
    const { Network } = await import('@capacitor/network')
    // Android reports `connected` only after it has reached its own test servers. Some phones never reach them, so only the type counts.
    Network.addListener('networkStatusChange', ({ connectionType: type }) => changed.run({ connected: type !== 'none', type }))
    return
  }
  window.addEventListener('online', () => changed.run({ connected: true, type: 'unknown' }))
  window.addEventListener('offline', () => changed.run({ connected: false, type: 'none' }))
}

const RETRY_DELAYS_MS = [1000, 5000, 20000]

/** Waits before the next try: longer after each of the `tries`, and a minute without a network. When the network returns, the wait ends at once. */
export async function waitBeforeRetry(tries: number): Promise<void> {
  let endWait = () => {}
  const passed = new Promise<void>(resolve => endWait = resolve)
  const stop = onNetworkChange(({ connected }) => connected && endWait())
  const isOffline = await getNetworkType().catch(() => 'unknown') === 'none'
  const timer = setTimeout(endWait, isOffline ? TIMEOUT_MS : RETRY_DELAYS_MS[tries - 1] ?? RETRY_DELAYS_MS.at(-1))
  await passed
  clearTimeout(timer)
  stop()
}
