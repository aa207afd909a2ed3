import type { AddressInfo } from 'node:net'
import type { Endpoint, Envelope, Method } from '@/api/endpoint'
import { createServer } from 'node:http'
import { login, switchTenant } from '@/api/account'
import { setSender, succeeded } from '@/api/endpoint'
import { switchProject } from '@/api/saas'
import { projectOf } from '../account/organization'
import { DEMO_PASSWORD } from '../account/people'
import { handle } from '../index'

/** For tests: sends the app's own requests over real HTTP, as any user. A refused call rejects with the server's answer, except for endpoints made by `whole`: they return it. */

const server = createServer((request, response) => void handle(request, response))
await new Promise<void>(resolve => server.listen(0, '127.0.0.1', resolve))
server.unref()
const origin = `http://127.0.0.1:${(server.address() as AddressInfo).port}`

/** The login of the user whose request is sent next. `send` reads it before the call returns, so another user's call can't change it. */
let token = ''

function textOf(value: unknown): string {
  if (Array.isArray(value))
    return value.join(',')
  return typeof value === 'object' ? JSON.stringify(value) : String(value)
}

function queryOf(input: unknown): string {
  const entries = Object.entries(input ?? {}).filter(([, value]) => value !== undefined && value !== null)
  return String(new URLSearchParams(entries.map(([name, value]) => [name, textOf(value)])))
}

function formOf(input: unknown): FormData {
  const form = new FormData()
  form.append('file', (input as { file: Blob }).file)
  return form
}

function send(method: Method, url: string, input: unknown): Promise<Response> {
  const headers = { 'X-Auth-Token': token, 'X-Platform-Client': 'ipellow' }
  if (method === 'GET')
    return fetch(`${origin}${url}${url.includes('?') ? '&' : '?'}${queryOf(input)}`, { headers })
  if (method === 'FILE')
    return fetch(origin + url, { method: 'POST', headers, body: formOf(input) })
  return fetch(origin + url, { method, headers, body: JSON.stringify(input ?? {}) })
}

setSender(async ({ method, url, input, whole }) => {
  const reply = await send(method, url, input)
  const envelope = await reply.json() as Envelope
  if (!succeeded(envelope) && !whole)
    throw envelope
  return envelope
})

type Given<In> = undefined extends In ? [input?: NoInfer<In>] : [input: NoInfer<In>]
export type Ask = <In, Out>(endpoint: Endpoint<In, any, any, Out>, ...input: Given<In>) => Promise<Out>

/** `const chen = await asUser('13600002085'); await chen(visitList, { page: 1 })`. Without a number: nobody is signed in. */
export async function asUser(phone?: string, projectId = '501'): Promise<Ask> {
  token = ''
  const userToken = phone ? await login({ username: phone, password: DEMO_PASSWORD }) : ''
  const ask: Ask = (endpoint, ...input) => {
    token = userToken
    return endpoint(...input)
  }
  if (phone) {
    await ask(switchTenant, { tenantId: projectOf(projectId)!.tenantId })
    await ask(switchProject, { projectId })
  }
  return ask
}
