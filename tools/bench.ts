import type { Browser, Page } from 'playwright-core'
import { Buffer } from 'node:buffer'
import process from 'node:process'
import { gzipSync } from 'node:zlib'
import { build, preview } from 'vite'
import { launch, phone } from '../e2e/browser'
import { signIn } from '../e2e/signIn'

Object.assign(process.env, { SONVERA_ENV: 'local', NODE_ENV: 'production' })
await build({ logLevel: 'error', build: { outDir: '.cache/bench', emptyOutDir: true } })
const server = await preview({ logLevel: 'silent', build: { outDir: '.cache/bench' }, preview: { port: 0, strictPort: false, host: '127.0.0.1' } })
const url = server.resolvedUrls!.local[0]!
const browser = await launch()

const kb = (bytes: number) => `${(bytes / 1024).toFixed(1)} KB`
const median = (values: number[]) => values.sort((a, b) => a - b)[Math.floor(values.length / 2)]!
const slowed = async (page: Page, times: number) => (await page.context().newCDPSession(page)).send('Emulation.setCPUThrottlingRate', { rate: times })

/** What a phone must fetch before the login form can be used. */
async function loginWeight(browser: Browser): Promise<void> {
  const page = await browser.newPage(phone)
  const files: [string, number][] = []
  page.on('response', async (response) => {
    const path = new URL(response.url()).pathname
    if (/\/$|\.(?:js|css|html)$/.test(path))
      files.push([path, gzipSync(await response.body().catch(() => Buffer.alloc(0))).length])
  })
  await page.goto(url)
  await page.getByPlaceholder('请输入手机号').waitFor()
  console.table(Object.fromEntries([...files, ['all (goal 60 KB)', files.reduce((sum, [, size]) => sum + size, 0)] as const].map(([path, size]) => [path, kb(size)])))
  await page.close()
}

/**
 * From the tap until the next page is painted with its content, beside the bare
 * time of the request that the content waits for.
 */
async function tapToPaint(browser: Browser): Promise<void> {
  const page = await browser.newPage({ ...phone, reducedMotion: 'reduce' })
  await page.goto(url)
  await signIn(page)
  await page.waitForURL(current => !current.hash.includes('/login/'))
  await slowed(page, 4)
  const runs: { painted: number, request: number }[] = []
  for (let run = 0; run < 15; run++) {
    await page.evaluate(() => (globalThis as any).ftr.tools.redirectTab('/pages/addressBook/index'))
    await page.getByRole('button', { name: '切换角色' }).tap()
    const row = page.getByText('租户管理与配置')
    await row.waitFor()
    await page.waitForTimeout(600)
    const timing = page.evaluate(() => new Promise<{ painted: number, request: number }>((resolve) => {
      performance.clearResourceTimings()
      let tapped = 0
      document.addEventListener('click', event => tapped = event.timeStamp, { capture: true, once: true })
      const observer = new MutationObserver(() => {
        if (!document.querySelector('[data-path="/pl-base/pages/tenantInfo/index"]')?.textContent?.includes('HJ-0301'))
          return
        observer.disconnect()
        requestAnimationFrame(() => {
          const { port1, port2 } = new MessageChannel()
          port1.onmessage = () => {
            const request = performance.getEntriesByType('resource').find(({ name }) => name.includes('/tenant/current'))!
            resolve({ painted: performance.now() - tapped, request: request.duration })
          }
          port2.postMessage(null)
        })
      })
      observer.observe(document.body, { subtree: true, childList: true, characterData: true })
    }))
    await row.tap()
    runs.push(await timing)
  }
  const [painted, request] = [median(runs.map(run => run.painted)), median(runs.map(run => run.request))]
  console.table({ 'tap to painted content': `${painted.toFixed(0)} ms`, 'its request alone': `${request.toFixed(0)} ms`, 'on top (goal 50 ms)': `${(painted - request).toFixed(0)} ms` })
  await page.close()
}

/** A fling of three seconds through a recording of three hours. */
async function transcriptFrames(browser: Browser): Promise<void> {
  const page = await browser.newPage(phone)
  await page.goto(url)
  await signIn(page)
  await page.waitForURL(current => !current.hash.includes('/login/'))
  await page.evaluate(() => void (location.hash = '/plapp-aicard/resouce/detail?id=2004'))
  await page.getByText('朋友推荐').first().waitFor()
  await slowed(page, 4)
  const { way, frames } = await page.evaluate(() => new Promise<{ way: number, frames: number[] }>((resolve) => {
    const [area] = [...document.querySelectorAll<HTMLElement>('[data-path="/plapp-aicard/resouce/detail"] *')].sort((a, b) => b.scrollHeight - a.scrollHeight || a.clientHeight - b.clientHeight)
    const frames: number[] = []
    const begin = performance.now()
    let last = begin
    requestAnimationFrame(function next(now) {
      frames.push(now - last)
      last = now
      area!.scrollTop += 60
      if (now - begin < 3000)
        requestAnimationFrame(next)
      else
        resolve({ way: area!.scrollTop, frames: frames.slice(1) })
    })
  }))
  console.table({ 'scrolled': `${way.toFixed(0)} px`, 'a frame takes': `${median(frames).toFixed(1)} ms`, 'dropped frames': `${frames.filter(time => time > 25).length} of ${frames.length}` })
  await page.close()
}

await loginWeight(browser)
await tapToPaint(browser)
await transcriptFrames(browser)
await browser.close()
await server.close()
process.exit()
