import type { Finding } from './compareWithType'
import type { Endpoint } from '@/api/endpoint'
import { Buffer } from 'node:buffer'
import { readFileSync } from 'node:fs'
import process from 'node:process'
import ts from 'typescript'
import { succeeded } from '@/api/endpoint'
import { normalizeData } from '@/kit/network'
import { isRecord } from '@/utils/types'
import { compareWithType } from './compareWithType'

/**
 * Compares what real servers have answered with the types in `src/api`, and prints each difference:
 *   npm run check-answers -- traffic.har
 * The file is the network log of a browser in which the app was used.
 */
const [file = 'traffic.har'] = process.argv.slice(2)

interface Entry {
  request: { method: string, url: string, headers: { name: string }[] }
  response: { status: number, content: { text?: string, encoding?: string } }
}

function readLog(): Entry[] {
  try {
    return JSON.parse(readFileSync(file, 'utf8')).log.entries
  }
  catch (error) {
    console.error(`${file} can't be read as a HAR file. ${error}`)
    process.exit(1)
  }
}
const entries = readLog()

// ── Endpoints and their types ───────────────────────────────────────────────

const { config } = ts.readConfigFile('tsconfig.json', ts.sys.readFile)
const { options, fileNames } = ts.parseJsonConfigFileContent({ ...config, include: ['src/api'], exclude: ['**/*.test.ts'] }, ts.sys, '.')
const program = ts.createProgram(fileNames, { ...options, types: [] })
const checker = program.getTypeChecker()
const typeIn = (parent: ts.Type, name: string) => checker.getTypeOfSymbol(parent.getProperty(name)!)

interface KnownEndpoint { name: string, method: string, path: string, pattern: RegExp, out: ts.Type }

function endpointsIn(exported: object, type: ts.Type): KnownEndpoint[] {
  return Object.entries(exported).flatMap(([name, value]) => {
    if (isRecord(value))
      return endpointsIn(value, typeIn(type, name))
    if (typeof value !== 'function' || !('path' in value))
      return []
    const { method, path } = value as Endpoint
    const address = path.split('?')[0]!
    const pattern = address.replace(/[.*+?^$()|[\]\\]/g, '\\$&').replace(/\{\w+\}/g, '[^/]*')
    const types = checker.getNonNullableType(typeIn(typeIn(type, name), 'types'))
    return { name, method: method === 'FILE' ? 'POST' : method, path: address, pattern: new RegExp(`${pattern}$`), out: typeIn(types, 'out') }
  })
}

const tables = import.meta.glob<object>(['../src/api/*.ts', '!**/*.test.ts'], { eager: true })
const endpoints = Object.entries(tables).flatMap(([path, exported]) => {
  const source = program.getSourceFile(path.replace('../', ''))!
  return endpointsIn(exported, checker.getTypeOfSymbol(checker.getSymbolAtLocation(source)!))
})
// Longer paths come first: servers may have a prefix, so a short path also matches the end of a longer one. Among paths of the same length, those with placeholders come last: they also match names.
const precision = ({ path }: KnownEndpoint) => path.split('/').length - path.split('{').length / 100
endpoints.sort((a, b) => precision(b) - precision(a))

// ── What the servers have answered ──────────────────────────────────────────

/** What is found in an answer, or why there is nothing to compare. */
function checkAnswer({ status, content }: Entry['response'], out: ts.Type): Finding[] | string {
  if (status <= 0)
    return 'without an answer'
  if (status === 401)
    return 'refused because the login had ended'
  if (status === 404)
    return [['answer', 'the server does not know this address, status 404']]
  if (content.text === undefined)
    return 'without content in this log'
  let envelope: unknown
  try {
    envelope = normalizeData(JSON.parse(content.encoding === 'base64' ? Buffer.from(content.text, 'base64').toString() : content.text))
  }
  catch {
    return [['answer', `no JSON, status ${status}`]]
  }
  if (!isRecord(envelope) || envelope.code === undefined)
    return [['answer', `no "code" in it, status ${status}`]]
  return succeeded(envelope) ? compareWithType(checker, envelope.data, out) : `refused with code ${envelope.code}`
}

const UNKNOWN: Finding[] = [['request', 'no endpoint in src/api, which is right only for buttons of chat cards']]

type Counts = Map<string, number>
const increment = (counts: Counts, name: string) => counts.set(name, (counts.get(name) ?? 0) + 1)
const sum = (counts: Counts) => [...counts.values()].reduce((all, more) => all + more, 0)

/** For each endpoint, how often each field was checked, and how often each fault was found. */
const reports = new Map<string, { places: Counts, faults: Counts }>()
const skipped: Counts = new Map()
let answers = 0

for (const { request: { method, url, headers }, response } of entries) {
  // The requests of other sites have neither of these headers.
  if (!headers.some(({ name }) => /^x-(?:auth-token|platform-client)$/i.test(name)))
    continue
  const { pathname } = new URL(url)
  const endpoint = endpoints.find(candidate => candidate.method === method && candidate.pattern.test(pathname))
  const findings = endpoint ? checkAnswer(response, endpoint.out) : UNKNOWN
  if (typeof findings === 'string') {
    increment(skipped, findings)
    continue
  }
  answers++
  const name = endpoint ? `${method} ${endpoint.path} (${endpoint.name})` : `${method} ${pathname}`
  const { places, faults } = reports.get(name) ?? { places: new Map(), faults: new Map() }
  reports.set(name, { places, faults })
  for (const [place, fault] of findings) {
    increment(places, place)
    if (fault)
      increment(faults, `${place}: ${fault}`)
  }
}

const different = [...reports].filter(([, { faults }]) => faults.size)
const share = ({ places, faults }: { places: Counts, faults: Counts }) => sum(faults) / sum(places)
for (const [name, { places, faults }] of different.sort(([, a], [, b]) => share(b) - share(a))) {
  console.log(name)
  for (const [line, times] of faults)
    console.log(`  ${line} (${times} of ${places.get(line.split(':')[0]!)})`)
}
console.log(`Looked at ${answers} answers of ${reports.size} endpoints.`)
if (skipped.size)
  console.log(`Left out: ${Array.from(skipped, ([why, times]) => `${times} ${why}`).join(', ')}.`)
if (!answers)
  console.log('Use the app in a browser, and save its network log as HAR with content.')
process.exitCode = different.length || !answers ? 1 : 0
