import type { AddressInfo } from 'node:net'
import type { Endpoint, Envelope } from '@/api/endpoint'
import { createServer } from 'node:http'
import { login, switchTenant } from '@/api/account'
import { carryWith, succeeded } from '@/api/endpoint'
import { switchProject } from '@/api/saas'
import { DEMO_PASSWORD } from '../account/people'
import { projectOf } from '../account/places'
import { handle } from '../index'

/** For tests: the app's own endpoints over real HTTP, asked as anybody, in milliseconds. A refusal rejects with its envelope. */

const server = createServer((request, response) => void handle(request, response))
await new Promise<void>(resolve => server.listen(0, '127.0.0.1', resolve))
server.unref()
const origin = `http://127.0.0.1:${(server.address() as AddressInfo).port}`

/** Read as the request leaves, which is before the call returns. */
let token = ''

const textOf = (value: unknown) => Array.isArray(value) ? value.join(',') : typeof value === 'object' ? JSON.stringify(value) : String(value)

function queryOf(input: unknown): string {
  const given = Object.entries(input ?? {}).filter(([, value]) => value !== undefined && value !== null)
  return String(new URLSearchParams(given.map(([name, value]) => [name, textOf(value)])))
}

function formOf(input: unknown): FormData {
  const form = new FormData()
  form.append('file', (input as { file: Blob }).file)
  return form
}

carryWith(async ({ method, url, input, whole }) => {
  const isGet = method === 'GET'
  const headers = { 'X-Auth-Token': token, 'X-Platform-Client': 'ipellow' }
  const address = isGet ? `${origin}${url}${url.includes('?') ? '&' : '?'}${queryOf(input)}` : origin + url
  const reply = await fetch(address, { method: method === 'FILE' ? 'POST' : method, headers, body: isGet ? undefined : method === 'FILE' ? formOf(input) : JSON.stringify(input ?? {}) })
  const envelope = await reply.json() as Envelope
  if (!succeeded(envelope) && !whole)
    throw envelope
  return envelope
})

export type Ask = <In, Out>(endpoint: Endpoint<In, any, any, Out>, ...input: undefined extends In ? [input?: NoInfer<In>] : [input: NoInfer<In>]) => Promise<Out>

/** `const chen = await asUser('13600002085'); await chen(visitList, { page: 1 })`. Without a number: nobody is signed in. */
export async function asUser(phone?: string, projectId = '501'): Promise<Ask> {
  token = ''
  const own = phone ? await login({ username: phone, password: DEMO_PASSWORD }) : ''
  const ask: Ask = (endpoint, ...input) => {
    token = own
    return endpoint(...input)
  }
  if (phone) {
    await ask(switchTenant, { tenantId: projectOf(projectId)!.tenantId })
    await ask(switchProject, { projectId })
  }
  return ask
}
