/**
 * The contract with the servers. Each endpoint is one line in a file of this folder: the app calls it as a function,
 * and the local back end answers it by the same value. The shell in `src/pl-base` passes in the code that sends requests.
 * When a login has ended, the server answers with the HTTP status 401, or to an upload with the code -1001.
 */
export interface Envelope<T = unknown> {
  /** "0" means success. So does the number 0, except in answers to requests for SMS codes and to `tokenValidate`. */
  code: number | string
  msg?: string
  data: T
}

export const succeeded = (envelope?: Partial<Envelope>) => String(envelope?.code) === '0'
/** The code of a request that no server answered. */
export const NO_ANSWER = '-98'

/** Whether a server has dealt with the request. It may have refused it, but a broken or overloaded server has not dealt with it. */
export const wasProcessed = ({ code = NO_ANSWER }: Partial<Envelope> = {}) => String(code) !== NO_ANSWER && !/^(?:429|5\d\d)$/.test(String(code))
/** The reason why the server has refused something. Empty if `wasProcessed` is false. */
export function getRefusalReason(error: unknown): string {
  const envelope = (error ?? {}) as Partial<Envelope>
  return wasProcessed(envelope) ? envelope.msg ?? '' : ''
}

export type Method = 'GET' | 'POST' | 'PUT' | 'DELETE' | 'FILE'

export interface EndpointOptions {
  /** Sent without the login token. */
  token?: false
  /** The answer's `data` becomes the login token. */
  login?: true
  /** Which outcome shows a toast. By default a failure does. */
  toast?: 'success' | 'none'
  loading?: true
  timeout?: number
  /** The address gets no timestamp at its end. By default it gets one, so that no cache answers. */
  disCache?: false
  /** Values in the path are not sent a second time as parameters. By default they are. */
  pathValuesOnce?: true
  /** For requests about the user, or about a change of project. Other requests with a login token wait until app and server agree on the user's project. */
  anywhere?: true
  /** For requests that replace something: the next request to the same address waits up to 10 s for this answer. On a bad connection, the older of two could otherwise arrive last. */
  inTurn?: true
  /** The request changes a customer. This is the field with the customer's id in the customer book: lists that show the customer are told to update. */
  changesCustomer?: 'tavoId' | 'customerId'
}

export interface Endpoint<In = any, Out = any, M extends Method = Method, Result = any> {
  (...input: undefined extends In ? [input?: In] : [input: In]): Promise<Result>
  readonly method: M
  readonly path: string
  readonly options: EndpointOptions
  /** The types of the input and the answer. Only the compiler uses this field. */
  readonly types?: { in: In, out: Out }
}

/** `whole`: resolve with the envelope, even after a failure. Otherwise a failure rejects. */
export interface Call { method: Method, url: string, input: unknown, whole: boolean, options: EndpointOptions }
type Sender = (call: Call) => Promise<Envelope>

let send: Sender = () => Promise.reject(new Error('no request core'))
export const setSender = (core: Sender) => void (send = core)

/** Replaces each "{name}" in the path by the value of that name. */
function fillPath(path: string, input: unknown, pathValuesOnce = false): { url: string, rest: unknown } {
  if (!path.includes('{'))
    return { url: path, rest: input }
  const rest = { ...input as Record<string, unknown> }
  const url = path.replace(/\{(\w+)\}/g, (_, name: string) => {
    const value = encodeURIComponent(String(rest[name] ?? ''))
    if (pathValuesOnce)
      delete rest[name]
    return value
  })
  return { url, rest }
}

function builder<M extends Method>(method: M, prefix: string) {
  const make = (path: string, options: EndpointOptions, whole: boolean) => {
    const call = async (input?: unknown) => {
      const { url, rest } = fillPath(prefix + path, input, options.pathValuesOnce)
      const envelope = await send({ method, url, input: rest, whole, options })
      return whole ? envelope : envelope.data
    }
    return Object.assign(call, { method, path: prefix + path, options })
  }
  return {
    data<In = undefined, Out = unknown>(path: string, options: EndpointOptions = {}) {
      return make(path, options, false) as Endpoint<In, Out, M, Out>
    },
    whole<In = undefined, Out = unknown>(path: string, options: EndpointOptions = {}) {
      return make(path, options, true) as Endpoint<In, Out, M, Envelope<Out>>
    },
  }
}

/** The endpoints of one service. Those made by `whole` return the envelope and never reject, for the few callers that read its `code`. */
export function service(prefix: string) {
  const [get, post, put, del, file] = [builder('GET', prefix), builder('POST', prefix), builder('PUT', prefix), builder('DELETE', prefix), builder('FILE', prefix)]
  return {
    get: get.data,
    post: post.data,
    put: put.data,
    del: del.data,
    file: file.data,
    whole: { get: get.whole, post: post.whole, put: put.whole, del: del.whole },
  }
}
