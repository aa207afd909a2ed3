// Checks style and types and runs the tests, all at the same time; the results of the checks are printed at the end.
// With file names, it only runs these tests: npm test -- e2e/login.test.ts
import { spawn } from 'node:child_process'
import process from 'node:process'

const only = process.argv.slice(2)
const checks = {
  style: ['eslint/bin/eslint.js', '.', '--cache', '--cache-location', '.cache/eslint/'],
  types: ['vue-tsc/bin/vue-tsc.js', '--noEmit', '--incremental', '--tsBuildInfoFile', '.cache/types.json'],
}

function run(name, [program, ...options], stdio) {
  return new Promise((resolve) => {
    const child = spawn(process.execPath, [`node_modules/${program}`, ...options], { stdio })
    const said = []
    for (const stream of [child.stdout, child.stderr])
      stream?.on('data', text => said.push(text))
    // A program that was killed, or ran out of memory, ends without a code.
    child.on('close', code => resolve({ name, code: code ?? 1, said: said.join('') }))
  })
}

const beside = only.length ? [] : Object.entries(checks).map(([name, command]) => run(name, command, 'pipe'))
const tests = await run('tests', ['vitest/vitest.mjs', 'run', ...only], 'inherit')
const ended = [...await Promise.all(beside), tests]
for (const { name, code, said } of ended)
  console.log(`${code ? '✗' : '✓'} ${name}\n${said}`)
process.exit(ended.some(({ code }) => code) ? 1 : 0)
