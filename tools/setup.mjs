// Brings a fresh clone, or a changed one, to where the app and its tests can run.
import { execSync } from 'node:child_process'
import { existsSync, statSync } from 'node:fs'
import process from 'node:process'

const run = command => execSync(command, { stdio: 'inherit' })
const has = program => ['/usr/bin', '/usr/local/bin'].some(folder => existsSync(`${folder}/${program}`))

const installed = 'node_modules/.package-lock.json'
if (!existsSync(installed) || statSync(installed).mtimeMs < statSync('package-lock.json').mtimeMs)
  run('npm ci --no-audit --no-fund')

if (process.argv.includes('browser') && !process.env.CHROMIUM && !has('chromium-headless-shell')) {
  console.log('Installing Chromium, and a font for Chinese …')
  const sudo = process.getuid?.() === 0 ? '' : 'sudo '
  run(`${sudo}apt-get update -qq && ${sudo}env DEBIAN_FRONTEND=noninteractive apt-get install -y -qq --no-install-recommends chromium-headless-shell fonts-noto-cjk`)
}
