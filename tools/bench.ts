import type { BrowserContextOptions, Page } from 'playwright-core'
import process from 'node:process'
import { gzipSync } from 'node:zlib'
import { build, preview } from 'vite'
import { launch, phone, skipIntroduction } from '../e2e/browser'
import { everyPage } from '../e2e/everyPage'
import { createLoginState } from '../e2e/signIn'

/**
 * Measures how fast the app is on a slow phone. Times depend on how busy the machine is.
 * To compare an earlier build, give its folder. Both builds are then measured in turn:
 *   npm run bench -- .cache/earlier
 */
const earlier = process.argv.slice(2)

Object.assign(process.env, { SONVERA_ENV: 'local', NODE_ENV: 'production' })
await build({ logLevel: 'error', build: { outDir: '.cache/bench', emptyOutDir: true } })
const browser = await launch()

const CUSTOMERS = '/plapp-customer/customer/index'
const COCKPIT = '/plapp-aicard/cockpit/index'
const TENANT = '/pl-base/pages/tenantInfo/index'
const DETAILS = ['/plapp-customer/detail/index', '/plapp-aicard/visitorDetail/customer', '/plapp-aicard/resouce/detail']
const MANAGER = '13600002104'

const median = (values: number[]) => values.sort((a, b) => a - b)[Math.floor(values.length / 2)]!
const seconds = (ms: number) => `${(ms / 1000).toFixed(1)} s`

type Options = BrowserContextOptions & { slowNetwork?: boolean }

/** A phone four times as slow as this machine. `slowNetwork` means 1.6 Mbit/s, and 150 ms until an answer arrives. */
async function openPhone({ slowNetwork, ...options }: Options = {}) {
  const context = await browser.newContext({ ...phone, ...options })
  await skipIntroduction(context)
  const page = await context.newPage()
  const devTools = await context.newCDPSession(page)
  await devTools.send('Emulation.setCPUThrottlingRate', { rate: 4 })
  if (slowNetwork) {
    await devTools.send('Network.enable')
    await devTools.send('Network.emulateNetworkConditions', { offline: false, latency: 150, downloadThroughput: 200000, uploadThroughput: 100000 })
  }
  return { page, devTools }
}

/** Waits until the page shows this content and nothing on its first screen is still loading. Returns the browser's time at that moment. */
async function waitUntilComplete(page: Page, path: string, content: string): Promise<number> {
  const time = await page.waitForFunction(([path, content]) => {
    const frame = document.querySelector(`[data-path="${path}"]`)
    const isBusy = [...frame?.querySelectorAll('[aria-busy=true]') ?? []].some(part => part.getBoundingClientRect().top < innerHeight)
    return frame?.textContent?.includes(content!) && !isBusy && performance.now()
  }, [path, content], { timeout: 60000 })
  return await time.jsonValue() as number
}

/** What a phone has stored when its user has been on the home page before. */
async function knownPhone(url: string, username?: string) {
  const { page } = await openPhone({ storageState: await createLoginState(url, username) })
  await page.goto(url)
  await page.waitForURL(current => current.hash !== '' && !current.hash.includes('/login/'))
  const storageState = await page.context().storageState()
  await page.context().close()
  return storageState
}

/** How much a phone must load before the login form can be used. */
async function loginPage(url: string) {
  const { page } = await openPhone()
  const files = new Map<string, Promise<number>>()
  page.on('response', (response) => {
    if (/\/$|\.(?:js|css|html)$/.test(new URL(response.url()).pathname))
      files.set(response.url(), response.body().then(body => gzipSync(body).length, () => 0))
  })
  await page.goto(url, { waitUntil: 'commit' })
  const form = await page.waitForFunction(() => document.querySelector('[placeholder=请输入手机号]') && performance.now())
  const urls = await form.evaluate(time => performance.getEntries().filter(({ startTime }) => startTime < time!).map(({ name }) => name))
  const sizes = await Promise.all([...new Set(urls)].map(name => files.get(name) ?? 0))
  await page.context().close()
  return { 'Login page (60 KB)': `${(sizes.reduce((sum, size) => sum + size, 0) / 1024).toFixed(1)} KB` }
}

async function customers(url: string) {
  const storageState = await knownPhone(url)
  const starts: number[] = []
  const requests: number[] = []
  let busy = 0
  for (let run = 0; run < 3; run++) {
    const { page, devTools } = await openPhone({ storageState, slowNetwork: true })
    let requestCount = 0
    page.on('request', request => requestCount += Number(request.url().startsWith('http')))
    await page.goto(url, { waitUntil: 'commit' })
    starts.push(await waitUntilComplete(page, CUSTOMERS, '****'))
    requests.push(requestCount)
    if (!run) {
      await devTools.send('Performance.enable')
      const worked = async () => (await devTools.send('Performance.getMetrics')).metrics.find(({ name }) => name === 'TaskDuration')!.value
      await page.waitForTimeout(5000)
      const before = await worked()
      await page.waitForTimeout(5000)
      busy = (await worked() - before) / 5
    }
    await page.context().close()
  }
  return {
    'Cold start to painted customers (3 s)': seconds(median(starts)),
    'Its requests (50)': median(requests),
    'Idle customers page, processor busy (5 %)': `${(busy * 100).toFixed(0)} %`,
  }
}

/** The time from a tap until the next page is painted, without the time of its request. It is given as a multiple of the time to insert the same HTML at once. */
async function tapToPaint(url: string) {
  const { page } = await openPhone({ storageState: await createLoginState(url), reducedMotion: 'reduce' })
  await page.goto(url)
  await page.waitForURL(current => current.hash !== '' && !current.hash.includes('/login/'))
  const runs: { opened: number, inserted: number }[] = []
  for (let run = 0; run < 30; run++) {
    await page.evaluate(() => (globalThis as any).ftr.tools.redirectTab('/pages/addressBook/index'))
    await page.getByRole('button', { name: '切换角色' }).tap()
    const row = page.getByText('租户管理与配置')
    await row.waitFor()
    await page.waitForTimeout(600)
    const timing = page.evaluate(path => new Promise<{ opened: number, inserted: number }>((resolve) => {
      const painted = () => new Promise<number>(resolve => requestAnimationFrame(() => {
        const { port1, port2 } = new MessageChannel()
        port1.onmessage = () => resolve(performance.now())
        port2.postMessage(null)
      }))
      performance.clearResourceTimings()
      let tapped = 0
      document.addEventListener('click', event => tapped = event.timeStamp, { capture: true, once: true })
      const observer = new MutationObserver(async () => {
        const frame = document.querySelector(`[data-path="${path}"]`)
        if (!frame?.textContent?.includes('HJ-0301'))
          return
        observer.disconnect()
        const request = performance.getEntriesByType('resource').find(({ name }) => name.includes('/tenant/current'))!
        const opened = await painted() - tapped - request.duration
        await new Promise(resolve => setTimeout(resolve, 500))
        const copy = document.createElement('div')
        const begun = performance.now()
        copy.innerHTML = frame.outerHTML
        frame.after(copy)
        const inserted = await painted() - begun
        copy.remove()
        resolve({ opened, inserted })
      })
      observer.observe(document.body, { subtree: true, childList: true, characterData: true })
    }), TENANT)
    await row.tap()
    runs.push(await timing)
  }
  await page.context().close()
  const times = median(runs.map(({ opened }) => opened)) / median(runs.map(({ inserted }) => inserted))
  return { 'Tap to painted page, as a multiple of its HTML inserted (3.5)': times.toFixed(1) }
}

/** How much the content of a page moves while the rest of it loads: on the home pages, a customer, a visit and a recording. */
async function layoutShift(url: string) {
  const { page } = await openPhone({ storageState: await knownPhone(url, MANAGER), slowNetwork: true })
  await page.addInitScript(() => {
    (globalThis as any).shift = 0
    new PerformanceObserver((list) => {
      for (const entry of list.getEntries() as any[])
        (globalThis as any).shift += entry.hadRecentInput ? 0 : entry.value
    }).observe({ type: 'layout-shift', buffered: true })
  })
  await page.goto(url)
  await page.waitForURL(current => current.hash !== '' && !current.hash.includes('/login/'))
  const menus: any[] = await page.evaluate(() => (globalThis as any).ftr.store.getAllMenu())
  const homes: string[] = menus.filter(({ contentType }) => contentType === 'page').map(({ pagePath }) => pagePath)
  const details = everyPage.filter(({ path }) => DETAILS.includes(path)).map(({ address }) => address)
  const shifts: [number, string][] = []
  for (const address of [...homes, ...details]) {
    await page.evaluate((address) => {
      (globalThis as any).shift = 0
      return (globalThis as any).ftr.tools.redirectTab(address)
    }, address)
    await page.waitForTimeout(4000)
    shifts.push([await page.evaluate(() => (globalThis as any).shift), address])
  }
  await page.context().close()
  const [shift, address] = shifts.sort(([a], [b]) => b - a)[0]!
  return { 'Worst layout shift of a home page, customer, visit or recording (0.02)': `${shift.toFixed(2)} ${address.split('?')[0]}` }
}

async function cockpit(url: string) {
  const { page } = await openPhone({ storageState: await knownPhone(url, MANAGER), slowNetwork: true })
  await page.goto(url)
  await page.waitForURL(current => current.hash !== '' && !current.hash.includes('/login/'))
  await page.waitForTimeout(4000)
  const begun = await page.evaluate((path) => {
    location.hash = path
    return performance.now()
  }, COCKPIT)
  const ended = await waitUntilComplete(page, COCKPIT, '到访数据')
  await page.context().close()
  return { 'Tap to the complete first screen of the cockpit': seconds(ended - begun) }
}

const table: Record<string, Record<string, string | number>> = {}
for (const measure of [loginPage, customers, tapToPaint, layoutShift, cockpit]) {
  for (const outDir of [...earlier, '.cache/bench']) {
    const server = await preview({ logLevel: 'silent', build: { outDir }, preview: { port: 0, strictPort: false, host: '127.0.0.1' } })
    for (const [figure, value] of Object.entries(await measure(server.resolvedUrls!.local[0]!)))
      (table[`${figure}`] ??= {})[outDir === '.cache/bench' ? 'now' : outDir] = value
    await server.close()
  }
}
console.table(table)
await browser.close()
process.exit()
