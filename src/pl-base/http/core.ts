import type { Envelope } from '@/api/endpoint'
import type { LocalFile } from '@/kit/files'
import type { Failure } from '@/kit/network'
import type { OptionRule } from '@/utils/options'
import { NO_ANSWER, succeeded } from '@/api/endpoint'
import { toast, withLoading } from '@/kit/feedback'
import { send, upload } from '@/kit/network'
import { trackTopPage } from '@/kit/pages'
import { readOptions, refusedOptions } from '@/utils/options'
import { sleep, whenIdle } from '@/utils/pace'
import { isRecord } from '@/utils/types'
import { appConfig } from '../config'
import { forgetLogin } from '../session/leave'
import { whenInSync } from '../session/workspace'
import { masked } from '../utils/log'
import { getEstateInfoSync, getToken, setToken } from '../utils/storage'
import { countRequest } from './quiet'

export interface RequestOptions {
  url: string
  method: 'GET' | 'POST' | 'PUT' | 'DELETE'
  params: unknown
  serverKey: string
  token: boolean
  anywhere: boolean
  inTurn: boolean
  isShowToast: 'error' | 'success' | 'none'
  errorToastText: string
  successToastText: string
  toastIcon: 'none' | 'success' | 'error'
  isReject: boolean
  isShowLoading: boolean
  loadingMask: boolean
  loadingText: string
  loadingIcon: string
  disCache: boolean
  header: Record<string, string>
  timeout: number
}

const schema: Record<keyof RequestOptions, OptionRule> = {
  url: { type: 'string', default: '' },
  method: { type: 'string', default: 'GET', allowed: ['GET', 'POST', 'PUT', 'DELETE'] },
  params: { type: ['object', 'file', 'array', 'string', 'number'], default: {} },
  serverKey: { type: 'string', default: 'pellow' },
  token: { type: 'boolean', default: true },
  anywhere: { type: 'boolean', default: false },
  inTurn: { type: 'boolean', default: false },
  isShowToast: { type: 'string', default: 'error', allowed: ['error', 'success', 'none'] },
  errorToastText: { type: 'string', default: '网络开小差～' },
  successToastText: { type: 'string', default: '请求成功' },
  toastIcon: { type: 'string', default: 'none', allowed: ['none', 'success', 'error'] },
  isReject: { type: 'boolean', default: true },
  isShowLoading: { type: 'boolean', default: false },
  loadingMask: { type: 'boolean', default: false },
  loadingText: { type: 'string', default: '加载中' },
  loadingIcon: { type: 'string', default: 'loading', update: false },
  disCache: { type: 'boolean', default: true },
  header: { type: 'object', default: {} },
  timeout: { type: 'number', default: 60000 },
}

export interface UploadFields { file: LocalFile, name?: string, formData?: Record<string, string>, onProgress?: (share: number) => void }

const TOKEN_EXPIRED = 'token失效'
const UPLOAD_EXPIRED = '-1001'
/** Marks a request whose answer is the new login token. */
export const LOGIN_TAG = '_LOGIN_TAG'

function addressOf({ url, serverKey, disCache }: RequestOptions): string {
  const config = appConfig as unknown as Record<string, string>
  const address = (config[serverKey] || appConfig.pellow) + url
  return disCache ? `${address}${address.includes('?') ? '&' : '?'}_t=${Date.now()}` : address
}

function failureOf(reason: Partial<Failure> & { data?: unknown, msg?: string }): Envelope {
  return { code: reason.code ?? NO_ANSWER, data: reason.data ?? reason, msg: reason.message || reason.msg || '网络错误' }
}

/** Logs when the app is idle, because large answers take long to print. */
function log(...entry: unknown[]): void {
  if (appConfig.env !== 'prod')
    whenIdle(() => console.debug(...entry.map(part => masked(part))))
}

function reportOutcome(envelope: Envelope, options: RequestOptions, text = envelope?.msg): Envelope {
  const { isShowToast, errorToastText, successToastText, isReject } = options
  const done = succeeded(envelope)
  if (isShowToast === (done ? 'success' : 'error'))
    toast(text || (done ? successToastText : errorToastText))
  if (!done && isReject)
    throw envelope
  return envelope
}

/** The user sees only that the network has failed, but not why. */
function settleFailure(reason: Parameters<typeof failureOf>[0], options: RequestOptions): Envelope {
  log(options.url, reason)
  return reportOutcome(failureOf(reason), options, options.errorToastText)
}

async function sendRequest(method: RequestOptions['method'], options: RequestOptions): Promise<Envelope> {
  const { [LOGIN_TAG]: isLogin, ...fields } = isRecord(options.params) ? options.params : {}
  const data = isRecord(options.params) ? fields : options.params
  const token = getToken()
  const isAwaited = trackTopPage()
  const headers = { ...options.header, 'X-Platform-Client': 'ipellow', ...options.token && { 'X-Auth-Token': token } }

  let answer
  try {
    answer = await send({ url: addressOf(options), method, headers, data, timeout: options.timeout })
  }
  catch (reason) {
    return settleFailure(reason as Failure, options)
  }
  if (answer.status === 401) {
    forgetLogin(token)
    return reportOutcome({ code: 401, data: {}, error: TOKEN_EXPIRED } as Envelope, { ...options, isShowToast: 'none' })
  }
  const envelope = answer.data as Envelope
  // A gateway may send an empty answer, which must count as a failure.
  if (!envelope)
    return settleFailure({}, options)
  if (isLogin && succeeded(envelope)) {
    // If the user has left the login form or has signed in another way meanwhile, the present login stays.
    const current = getToken()
    if (current && (current !== token || !isAwaited()))
      throw envelope
    setToken(envelope.data as string)
  }
  log(method, options.url, ...isLogin ? [] : [data, envelope])
  return reportOutcome(envelope, options)
}

async function sendFile(options: RequestOptions): Promise<Envelope> {
  const { file, name = 'file', formData: form, onProgress } = options.params as UploadFields
  const token = getToken()
  const headers = { ...options.header, ...options.token && { 'X-Auth-Token': token } }

  let envelope
  try {
    envelope = (await upload({ url: addressOf(options), file, field: name, form, headers, onProgress })).data as Envelope
  }
  catch (reason) {
    return settleFailure(reason as Failure, options)
  }
  if (!isRecord(envelope))
    return settleFailure({ data: envelope }, options)
  log('FILE', options.url, envelope)
  if (String(envelope.code) === UPLOAD_EXPIRED)
    forgetLogin(token)
  return reportOutcome(envelope, options)
}

/** If a request has no answer after this time, it is probably lost, and the next one is sent. */
const TURN_MS = 10000

/** The requests under way, by address: the newest content that was sent there, when, and its answer. */
const underWay = new Map<string, { content: string, time: number, answer: Promise<Envelope> }>()

/**
 * A request that is made again while it is under way is sent only once: a second tap gets the answer of the
 * first. After the answer to a request that writes, the data may have changed, so answers to earlier requests
 * are no longer shared. Nor is the answer to a request that only reads and is probably lost: the user may close a
 * page and open it again to get its data. The same request in another project, or of another user, is a different one.
 */
function sendOnce(method: RequestOptions['method'], options: RequestOptions): Promise<Envelope> {
  const address = `${method} ${options.serverKey} ${options.url}`
  const content = JSON.stringify([getToken(), getEstateInfoSync().id, options])
  const before = underWay.get(address)
  // Most lists are read by a POST that asks for a page.
  const mayRepeat = method === 'GET' || (isRecord(options.params) && 'page' in options.params)
  if (before?.content === content && (!mayRepeat || performance.now() - before.time < TURN_MS))
    return before.answer.then(structuredClone<Envelope>)
  let isRead = method === 'GET'
  const request = sendRequest(method, options).then((reply) => {
    // Some GETs write, too: their answers have no data.
    isRead &&= reply.data != null
    return reply
  })
  const answer = countRequest(request).finally(() => {
    if (!isRead)
      underWay.clear()
    else if (underWay.get(address)?.answer === answer)
      underWay.delete(address)
  })
  underWay.set(address, { content, time: performance.now(), answer })
  return answer
}

type Sender = (options: RequestOptions) => Promise<Envelope>

/** For requests with `inTurn`: the last one under way to each address. The next request to that address waits for its answer. */
const turns = new Map<string, Promise<unknown>>()

/** Sends a request only to the project that it was made for, so it waits while the project changes. It also waits for an `inTurn` request to the same address: what a page sends as it closes must arrive before the next page's requests. */
async function sendToProject(options: RequestOptions, sender: Sender): Promise<Envelope> {
  const { id } = getEstateInfoSync()
  const before = turns.get(options.url)
  const ready = before ? before.then(() => whenInSync()) : !options.token || options.anywhere || whenInSync()
  if (ready === true)
    return sender(options)
  // Meanwhile the user may have entered another project. If the user had no project before, the one entered meanwhile is right.
  const isSameProject = await ready && (!id || id === getEstateInfoSync().id)
  return isSameProject ? sender(options) : settleFailure({}, options)
}

function sendInTurn(options: RequestOptions, sender: Sender): Promise<Envelope> {
  const answer = sendToProject(options, sender)
  if (options.inTurn) {
    const end = Promise.race([answer.catch(() => {}), sleep(TURN_MS)])
    const turn = end.finally(() => turns.get(options.url) === turn && turns.delete(options.url))
    turns.set(options.url, turn)
  }
  return answer
}

async function request(input: unknown, sender: Sender, showError = toast): Promise<Envelope> {
  const options = readOptions<RequestOptions>(schema, input)
  if (!options) {
    showError(refusedOptions.msg)
    return refusedOptions
  }
  if (!options.isShowLoading)
    return sendInTurn(options, sender)
  return withLoading(() => sendInTurn(options, sender), { title: options.loadingText, mask: options.loadingMask })
}

type Given = Partial<Omit<RequestOptions, 'method'>>

export const GET = (options: Given = {}) => request(options, read => sendOnce('GET', read))
export const POST = (options: Given = {}) => request(options, read => sendOnce('POST', read))
export const PUT = (options: Given = {}) => request(options, read => sendOnce('PUT', read))
export const DELETE = (options: Given = {}) => request(options, read => sendOnce('DELETE', read))
export const FILE = (options: Given = {}) => request(options, sendFile, () => {})
