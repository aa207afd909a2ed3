import ts from 'typescript'
import { expect, it } from 'vitest'
import { compareWithType } from './compareWithType'

const cases: [type: string, value: unknown, faults: string[]][] = [
  ['{ name: string, time?: string, rate: number | null }', {}, ['data.name: missing or null']],
  ['{ total: number, isDone: boolean }', { total: '7', isDone: 1 }, ['data.total: string instead of number', 'data.isDone: number instead of boolean']],
  ['{ rows: { id: string }[] }[]', [{ rows: [{ id: 'a' }, {}] }, { rows: {} }], ['data[].rows[].id: missing or null', 'data[].rows: object instead of { id: string; }[]']],
  ['("on" | "off")[]', ['on', 'gone', true], ['data[]: "gone" instead of "on" | "off"', 'data[]: boolean instead of "on" | "off"']],
  ['Record<string, number> & { all: string }', { all: 'x', 501: 1, 502: 'x' }, ['data[]: string instead of number']],
  ['{ type: "text", text: string } | { type: "list", rows: string[] }', { type: 'list', rows: [1] }, ['data.rows[]: number instead of string']],
  ['string[]', ['2027-01-04T07:30:00.000Z', '2027-01-03T23:30:00-08:00', '2027-01-04T15:30:00+08:00', '2027-01-04 15:30:00'], Array.from<string>({ length: 2 }).fill('data[]: a time with another zone than China\'s')],
  ['string & { readonly of?: "here" }', 'a', []],
  ['null', { done: true }, []],
]

const host = ts.createCompilerHost({})
const { getSourceFile } = host
const source = cases.map(([type], at) => `type Case${at} = ${type}`).join('\n')
host.getSourceFile = (name, target) => name === 'cases.ts' ? ts.createSourceFile(name, source, target) : getSourceFile(name, target)
const program = ts.createProgram(['cases.ts'], { strict: true, types: [], lib: ['lib.es5.d.ts'] }, host)
const checker = program.getTypeChecker()
const types = program.getSourceFile('cases.ts')!.statements.map(statement => checker.getTypeAtLocation(statement))

it.each(cases.map((given, at) => [...given, types[at]!] as const))('compares with the type %s', (_, value, faults, type) => {
  const findings = compareWithType(checker, value, type)
  expect(findings.filter(([, fault]) => fault).map(finding => finding.join(': '))).toEqual(faults)
})
