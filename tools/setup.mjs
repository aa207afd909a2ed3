// Installs the packages if they are missing or outdated, and with `browser` also Chromium.
import { spawnSync } from 'node:child_process'
import { existsSync, statSync } from 'node:fs'
import process from 'node:process'

const run = command => spawnSync(command, { shell: true, stdio: 'inherit' }).status === 0

const installed = 'node_modules/.package-lock.json'
const isOld = !existsSync(installed) || statSync(installed).mtimeMs < statSync('package-lock.json').mtimeMs
if (isOld && !run('npm ci --no-audit --no-fund'))
  process.exit(1)

async function hasBrowser() {
  if (process.env.CHROMIUM || existsSync('/usr/bin/chromium-headless-shell'))
    return true
  const { chromium } = await import('playwright-core')
  return chromium.launch().then(browser => browser.close()).then(() => true, () => false)
}

if (process.argv.includes('browser')) {
  const sudo = process.getuid?.() === 0 ? '' : 'sudo '
  const ways = ['npx playwright-core install chromium-headless-shell', 'npx playwright-core install-deps chromium-headless-shell']
  if (existsSync('/usr/bin/apt-get'))
    ways.unshift(`${sudo}apt-get update -qq && ${sudo}env DEBIAN_FRONTEND=noninteractive apt-get install -y -qq --no-install-recommends chromium-headless-shell fonts-noto-cjk`)
  while (!await hasBrowser()) {
    const way = ways.shift()
    if (!way) {
      console.error('No Chromium starts here. Say where yours is: CHROMIUM=/path/to/it')
      process.exit(1)
    }
    console.log(`> ${way}`)
    run(way)
  }
}
