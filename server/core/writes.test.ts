// Calls every endpoint that may change facts as users who have no right to. The facts must stay the same.
// A new endpoint needs a line in `writes/`, in the file of its area: `changes(endpoint, a valid request)`, or its name in `reads(…)`.
import type { Ask } from './asUser'
import type { Write } from './writes'
import type { Endpoint } from '@/api/endpoint'
import { expect, it, vi } from 'vitest'
import { asUser } from './asUser'
import { answeredEndpoints } from './http'
import { chen } from './writes'

/** Long timers never run, because they would change facts between two comparisons. Short ones, such as the assistant's time to think, run at once. */
vi.hoisted(() => {
  const [start, LATER, NEVER] = [setTimeout, 10000, 2 ** 31 - 1]
  vi.stubGlobal('setTimeout', (run: () => void, ms = 0, ...given: []) => start(run, ms > LATER ? NEVER : 0, ...given))
})

interface Area { default?: Write[], reading?: Endpoint[] }
const areas = import.meta.glob<Area>('../*/writes/*.ts', { eager: true })
const world = import.meta.glob<object>(['../*/*.ts', '!../core/**', '!../*/*.test.ts'], { eager: true })
const contract = import.meta.glob<string>('../../src/api/*.ts', { eager: true, query: '?raw', import: 'default' })

/** Facts that belong to the outsiders of this test or to their project, by their ids. The outsiders may change these. */
const outsiderFacts = / (?:105|112|504)\b/

/** Without this, `JSON.stringify` writes every Map and Set as "{}". */
for (const { prototype } of [Map, Set])
  Object.assign(prototype, { toJSON(this: Iterable<unknown>) { return [...this] } })

type Fact = [name: string, value: unknown]

function exportsOf([file, module]: [string, object]): Fact[] {
  return Object.entries(module).map(([name, value]) => [`${file.slice(3, -3)} ${name}`, value])
}
function entriesOf([name, value]: Fact): Fact[] {
  return value instanceof Map ? Array.from(value, ([key, entry]) => [`${name} ${key}`, entry]) : [[name, value]]
}

/** Everything that the modules in `world` export. Each entry of a map is a fact of its own. */
function facts(): Fact[] {
  const entries = Object.entries(world).flatMap(exportsOf).flatMap(entriesOf)
  return entries.filter(([name]) => !outsiderFacts.test(name))
}

type Snapshot = Map<string, string>
/** There are many facts, so this takes most of the test's time. */
const takeSnapshot = (): Snapshot => new Map(facts().map(([name, value]) => [name, JSON.stringify(value)]))

function differences(before: Snapshot, after: Snapshot): string[] {
  const names = new Set([...before.keys(), ...after.keys()])
  return [...names].filter(name => before.get(name) !== after.get(name))
}

/** Compares short facts first, and stops at the first difference. */
function hasChanged(before: Snapshot): boolean {
  const now = facts()
  const lengthOf = ([name]: Fact) => before.get(name)?.length ?? 0
  now.sort((a, b) => lengthOf(a) - lengthOf(b))
  return now.length !== before.size || now.some(([name, value]) => JSON.stringify(value) !== before.get(name))
}

const nameOf = ({ method, path }: Endpoint) => `${method} ${path}`

/** The result as the caller sees it: 'done', or the server's message. */
function send(ask: Ask, { endpoint, input }: Write): Promise<string> {
  return ask(endpoint, input).then(
    reply => reply?.code && reply.code !== '0' ? reply.msg : 'done',
    ({ msg }) => msg,
  )
}

const outsiders = {
  'another company': { ask: await asUser('13600002112', '504'), mayNot: ['project', undefined] as Write['open'][] },
  'another team': { ask: await asUser('13600002105'), mayNot: [undefined] as Write['open'][] },
}
const nobody = await asUser()

const tables = Object.values(areas)
const writes = tables.flatMap(({ default: writes = [] }) => writes)

/** The paths of GET requests that return nothing: the app sends them only to change something. */
const silentPaths = Object.values(contract).flatMap(text => Array.from(text.matchAll(/\bget<.*, null>\('([^']+)'/g), ([, path]) => path!))
const mayChange = ({ method, path }: Endpoint) => method !== 'GET' || silentPaths.some(silent => path.endsWith(silent))

it('has an entry in `writes/` for every endpoint that may change data', () => {
  const listed = [...writes.map(({ endpoint }) => endpoint), ...tables.flatMap(({ reading = [] }) => reading)]
  expect(answeredEndpoints().filter(endpoint => mayChange(endpoint) && !listed.includes(endpoint)).map(nameOf)).toEqual([])
})

async function tryOut({ by = chen, open, ...write }: Write) {
  const owner = await asUser(by)
  const ready = { ...write, input: typeof write.input === 'function' ? await write.input(owner) : write.input }
  if (open !== 'public')
    expect(await send(nobody, ready)).toBe('登录已失效')
  if (open === 'public' || open === 'anyone')
    return expect(await send(owner, ready)).toBe('done')

  const before = takeSnapshot()
  const answers: Record<string, string> = {}
  for (const [who, { ask, mayNot }] of Object.entries(outsiders)) {
    if (mayNot.includes(open))
      answers[who] = await send(ask, ready)
  }
  const after = takeSnapshot()
  expect({ answers, changed: differences(before, after) }).toEqual({ answers, changed: [] })
  expect(await send(owner, ready)).toBe('done')
  expect(hasChanged(after), 'what the request changes is exported by a module of the world').toBe(true)
}

it.each(writes.map(write => [nameOf(write.endpoint), write] as const))('lets only users with access call %s', (_, write) => tryOut(write))
