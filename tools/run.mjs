// Runs a tool written in TypeScript: node tools/run.mjs look "/pages/message/index"
import process from 'node:process'
import { runnerImport } from 'vite'

const [name] = process.argv.splice(2, 1)
await runnerImport(`/tools/${name}.ts`, { resolve: { alias: { '@': `${process.cwd()}/src` } } })
