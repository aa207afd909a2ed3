import type { IncomingMessage, ServerResponse } from 'node:http'
import type { Me } from '../account/sessions'
import type { Endpoint, Envelope, Method } from '@/api/endpoint'
import { randomUUID } from 'node:crypto'
import { findMe } from '../account/sessions'
import { MAX_ANONYMOUS_BYTES, MAX_FILE_BYTES, MAX_TEXT_BYTES, parseRequest, readBody } from './body'
import { refuse, toErrorEnvelope } from './refusal'

export { refuse }

/** GET values travel in the address, so they arrive as text. */
type Texts<In> = { [Name in keyof In]: In[Name] extends string | undefined ? In[Name] : string }
export type Received<In, M> = M extends 'GET' ? Texts<In> : In
type Answer<Out> = Out | Promise<Out>

interface Route {
  endpoint: Endpoint
  method: string
  pattern: RegExp
  names: string[]
  run: (input: any, me: Me | undefined) => unknown
  /** Can be called without a login. */
  isPublic: boolean
}

const routes: Route[] = []

export const answeredEndpoints = () => routes.map(({ endpoint }) => endpoint)

function addRoute(endpoint: Endpoint, run: Route['run'], isPublic: boolean): void {
  const { method, path: address } = endpoint
  const path = address.split('?')[0]!
  const names = [...path.matchAll(/\{(\w+)\}/g)].map(match => match[1]!)
  const pattern = path.replace(/\?.*/, '').replace(/[.*+?^$()|[\]\\]/g, '\\$&').replace(/\{\w+\}/g, '([^/]*)')
  const route = { endpoint, method: method === 'FILE' ? 'POST' : method, pattern: new RegExp(`^${pattern}$`), names, run, isPublic }
  // Paths without placeholders come first, because a placeholder would match them, too.
  routes[names.length ? 'push' : 'unshift'](route)
}

/** Answers an endpoint for signed-in users only. */
export function answer<In, Out, M extends Method>(
  endpoint: Endpoint<In, Out, M>,
  run: (input: Received<In, M>, me: Me) => Answer<NoInfer<Out>>,
): void {
  addRoute(endpoint, (input, me) => run(input, me!), false)
}

/** Answers an endpoint for everybody, signed in or not. */
export function answerAnyone<In, Out, M extends Method>(
  endpoint: Endpoint<In, Out, M>,
  run: (input: Received<In, M>, me?: Me) => Answer<NoInfer<Out>>,
): void {
  addRoute(endpoint, run, true)
}

/** A form holds one file. A form with a million parts would keep the back end busy for minutes. */
const MAX_FORM_PARTS = 9

async function formOf(body: Buffer<ArrayBuffer>, type = ''): Promise<object> {
  // Accepts the boundary only as browsers write it, without quotes. The form parser could read a quoted boundary differently than it is counted here.
  const [, boundary] = type.match(/^multipart\/form-data; ?boundary=([\w-]+)$/) ?? []
  if (!boundary || body.toString('latin1').split(boundary, MAX_FORM_PARTS + 1).length > MAX_FORM_PARTS)
    refuse('无法读取上传内容', '400')
  const form = await new Response(body, { headers: { 'Content-Type': type } }).formData().catch(() => refuse('无法读取上传内容', '400'))
  return Object.fromEntries(form)
}

async function bodyOf(request: IncomingMessage, { method }: Endpoint, me?: Me): Promise<unknown> {
  if (method === 'FILE')
    return formOf(await readBody(request, MAX_FILE_BYTES), request.headers['content-type'])
  const body = await readBody(request, me ? MAX_TEXT_BYTES : MAX_ANONYMOUS_BYTES)
  return body.length ? parseRequest(body.toString()) : {}
}

export function sendJson(response: ServerResponse, status: number, body: object): void {
  response.writeHead(status, { 'Content-Type': 'application/json; charset=utf-8' })
  response.end(JSON.stringify(body))
}

/** Wraps what `run` returns, or the error that it throws, in an envelope. */
export async function wrapInEnvelope(requestName: string, run: () => unknown): Promise<Envelope> {
  try {
    return { code: '0', msg: '', data: await run() ?? null }
  }
  catch (error) {
    return toErrorEnvelope(requestName, error)
  }
}

/** Answers the app's endpoints. An unknown path gets a 404 if the app asks for it; otherwise, the function returns false. */
export async function answerRequest(request: IncomingMessage, response: ServerResponse, { pathname, searchParams }: URL): Promise<boolean> {
  const route = routes.find(({ method, pattern }) => method === request.method && pattern.test(pathname))
  if (!route) {
    const fromApp = Boolean(request.headers['x-platform-client'])
    if (fromApp)
      sendJson(response, 404, { code: '404', msg: `no answer to ${request.method} ${pathname}`, data: null })
    return fromApp
  }
  const me = findMe(request.headers['x-auth-token'])
  if (!route.isPublic && !me) {
    sendJson(response, 401, { code: '401', msg: '登录已失效', data: null })
    return true
  }
  sendJson(response, 200, await wrapInEnvelope(`${request.method} ${pathname}`, async () => {
    searchParams.delete('_t')
    const values = route.pattern.exec(pathname)!.slice(1).map(decodeURIComponent)
    const inPath = Object.fromEntries(route.names.map((name, at) => [name, values[at]]))
    const body = route.method === 'GET' ? {} : await bodyOf(request, route.endpoint, me)
    const input = Array.isArray(body) ? body : { ...Object.fromEntries(searchParams), ...body as object, ...inPath }
    return route.run(input, me)
  }))
  return true
}

export const newId = () => randomUUID()
