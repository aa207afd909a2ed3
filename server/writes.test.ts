// Every endpoint that may change facts is asked by people who have no right to; then the facts must be the same.
// A new one needs a line in `writes/`, in the file of its area: `changes(endpoint, a right request)`, or its name in `reads(…)`.
import type { Ask } from './asUser'
import type { Write } from './writes'
import type { Endpoint } from '@/api/endpoint'
import { expect, it } from 'vitest'
import { asUser } from './asUser'
import { writingEndpoints } from './http'
import { chen } from './writes'

interface Area { default?: Write[], reading?: Endpoint[] }
const areas = import.meta.glob<Area>('./writes/*.ts', { eager: true })
const world = import.meta.glob<object>(['./world/*.ts', '!**/*.test.ts'], { eager: true })

/** Some things people and projects have for themselves, by their id; the outsiders may change theirs. */
const ownBooks = / (?:105|112|504)\b/

/** Else they would all be written as "{}". */
for (const { prototype } of [Map, Set])
  Object.assign(prototype, { toJSON(this: Iterable<unknown>) { return [...this] } })

/** What the modules of the world export, by its name. */
function facts(): Map<string, string> {
  const exported = Object.entries(world).flatMap(([file, module]) => Object.entries(module).map(([name, value]) => [`${file.slice(8, -3)} ${name}`, value] as const))
  const single = exported.flatMap(([name, value]) => value instanceof Map ? Array.from(value, ([key, entry]) => [`${name} ${key}`, entry] as const) : [[name, value] as const])
  return new Map(single.filter(([name]) => !ownBooks.test(name)).map(([name, value]) => [name, JSON.stringify(value)]))
}

function changed(before: Map<string, string>): string[] {
  const after = facts()
  return [...new Set([...before.keys(), ...after.keys()])].filter(name => before.get(name) !== after.get(name))
}

const nameOf = ({ method, path }: Endpoint) => `${method} ${path}`

/** What came of it, as far as the caller sees. */
const send = (ask: Ask, { endpoint, input }: Write) => ask(endpoint, input).then(reply => reply?.code && reply.code !== '0' ? reply.msg : 'done', ({ msg }) => msg as string)

const outsiders = {
  'another company': { ask: await asUser('13600002112', '504'), mayNot: ['project', undefined] as Write['open'][] },
  'another team': { ask: await asUser('13600002105'), mayNot: [undefined] as Write['open'][] },
}
const nobody = await asUser()

const tables = Object.values(areas)
const writes = tables.flatMap(({ default: writes = [] }) => writes).map(write => ({ name: nameOf(write.endpoint), ...write }))

it('knows every endpoint that may change facts', () => {
  const listed = [...writes.map(({ endpoint }) => endpoint), ...tables.flatMap(({ reading = [] }) => reading)]
  expect(writingEndpoints().filter(endpoint => !listed.includes(endpoint)).map(nameOf)).toEqual([])
})

async function tryOut({ by = chen, open, ...write }: Write) {
  const owner = await asUser(by)
  const ready = { ...write, input: typeof write.input === 'function' ? await write.input(owner) : write.input }
  if (open !== 'public')
    expect(await send(nobody, ready)).toBe('登录已失效')
  if (open === 'public' || open === 'anyone')
    return expect(await send(owner, ready)).toBe('done')

  const before = facts()
  for (const [who, { ask, mayNot }] of Object.entries(outsiders)) {
    if (mayNot.includes(open))
      expect({ who, answer: await send(ask, ready), changed: changed(before) }).toMatchObject({ changed: [] })
  }
  expect(await send(owner, ready)).toBe('done')
  expect(changed(before), 'what the request changes is exported by a module of the world').not.toEqual([])
}

it.each(writes)('$name', tryOut)
