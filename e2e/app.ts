import type { Browser, BrowserContext, BrowserContextOptions, Page } from 'playwright-core'
import type { PreviewServer } from 'vite'
import { preview } from 'vite'
import { afterAll, afterEach, beforeAll, beforeEach, expect } from 'vitest'
import { clockOffsetMs, shiftClock } from '../tools/clock'
import { demo, launch, phone, skipIntroduction } from './browser'
import { failedShots } from './setup'
import { createLoginState } from './signIn'

let browser: Browser
let server: PreviewServer
let url: string
const errors: string[] = []
/** The server is on the same machine, so this error only comes when a test cuts the network. */
const noNetwork = 'net::ERR_INTERNET_DISCONNECTED'
let expectedErrors = [noNetwork]
let prepare: (context: BrowserContext) => Promise<void>

async function serve(): Promise<void> {
  server = await preview({ logLevel: 'error', build: { outDir: '.cache/journeys' }, preview: { port: 0, strictPort: false, host: '127.0.0.1' } })
  url = server.resolvedUrls!.local[0]!
}

/** Takes a picture of each open page. */
async function takePictures(test: string): Promise<void> {
  const pages = browser.contexts().flatMap(context => context.pages())
  await Promise.all(pages.map(async (page, at) => {
    const path = `${failedShots}/${test.replace(/\W+/g, '-')}-${at + 1}.png`
    await page.screenshot({ path }).then(() => console.log(path), () => {})
  }))
}

/** Starts the app and its local back end, with fresh data for each test file. An error in the browser fails the test that caused it. */
export function useApp(prepareEach: typeof prepare = async () => {}) {
  prepare = prepareEach
  beforeAll(async () => {
    browser = await launch()
    await serve()
  })
  // A second try starts with the original data again, which the first try may have changed.
  beforeEach(async ({ task }) => {
    if (!task.result?.retryCount)
      return
    await server.close()
    await serve()
  })
  afterEach(async ({ task }) => {
    const unexpected = takeErrors()
    // Not after a try that will be repeated, because the test may still pass.
    if ((task.result?.state === 'fail' || unexpected.length) && task.result?.retryCount === task.retry)
      await takePictures(task.fullName)
    await Promise.all(browser.contexts().map(context => context.close()))
    unexpected.push(...takeErrors())
    expectedErrors = [noNetwork]
    expect(unexpected).toEqual([])
  })
  afterAll(async () => {
    await browser?.close()
    await server?.close()
  })
}

/** Parts of the errors that this test causes on purpose. The test doesn't wait for them, because the browser may report them at any time. */
export const expectErrors = (...parts: string[]) => void expectedErrors.push(...parts)

/** The unexpected errors since the last call. */
export const takeErrors = () => errors.splice(0).filter(error => !expectedErrors.some(part => error.includes(part)))

/** Opens the app on a new phone, where no user is signed in. */
export async function openApp(address = '', options: BrowserContextOptions = {}): Promise<Page> {
  const context = await browser.newContext({ ...phone, deviceScaleFactor: 1, reducedMotion: 'reduce', ...options })
  context.setDefaultTimeout(10000)
  await context.addInitScript(shiftClock, clockOffsetMs)
  // Many phones do not support these functions yet.
  await context.addInitScript(() => {
    Reflect.deleteProperty(URL, 'canParse')
    for (const copying of ['toReversed', 'toSorted', 'toSpliced', 'with'])
      Reflect.deleteProperty(Array.prototype, copying)
    BeforeUnloadEvent.prototype.preventDefault = () => {}
  })
  await skipIntroduction(context)
  // The browser starts to intercept requests with the first route. On a busy machine this takes a moment, and a request right after `page.route` would escape.
  await context.route('never', () => {})
  await prepare(context)
  const page = await context.newPage()
  page.on('pageerror', error => errors.push(String(error)))
  page.on('console', message => message.type() === 'error' && errors.push(message.text()))
  await page.goto(url + address)
  return page
}

/** Opens the app with a user signed in, on the home page or on the page `address`. */
export async function openSignedIn(address?: string, username = demo.phone): Promise<Page> {
  const page = await openApp('', { storageState: await createLoginState(url, username) })
  await page.waitForURL(current => current.hash !== '' && !current.hash.includes('/login/'))
  if (address) {
    await goTo(page, address)
    await waitForTopPage(page, address.split('?')[0]!)
  }
  return page
}

/** Holds back requests for `url`: the server gets them only when the returned function is called. Its promise resolves when an answer has arrived. */
export async function holdRequests(page: Page, url: string | RegExp, times?: number): Promise<() => Promise<void>> {
  let release = () => {}
  const released = new Promise<void>(resolve => release = resolve)
  await page.route(url, route => released.then(() => route.continue()).catch(() => {}), { times })
  return async () => {
    const reply = page.waitForResponse(url).catch(() => undefined)
    release()
    await (await reply)?.finished().catch(() => {})
  }
}

/** Opens a page as if the user had typed its address. */
export const goTo = (page: Page, address: string) => page.evaluate(address => void (location.hash = address), address)

/** As if the user locked or unlocked the phone. */
export function setLocked(page: Page, hidden: boolean) {
  return page.evaluate((hidden) => {
    Object.defineProperty(document, 'hidden', { value: hidden, configurable: true })
    document.dispatchEvent(new Event('visibilitychange'))
  }, hidden)
}

/** The page on top. The pages below it stay in the document, but are `inert`. */
export const topPage = (page: Page) => page.locator('[data-path]:not([inert])')

/** The last visible button with this name: it is on the uppermost page or sheet. */
export const button = (page: Page, name: string | RegExp) => page.getByRole('button', { name, exact: true }).locator('visible=true').last()

/** Confirms the open sheet, and waits until it is closed. Otherwise the test could tap this button again instead of the one on the next sheet. */
export async function confirmSheet(page: Page): Promise<void> {
  await button(page, '确定').click()
  await page.getByRole('dialog').waitFor({ state: 'hidden' })
}

/** Fills in both steps of a visit order, but does not create it. */
export async function fillOrder(page: Page, name: string, phone = '13911112222'): Promise<void> {
  await button(page, /^手机号/).click()
  await page.getByRole('textbox', { name: '手机号' }).fill(phone)
  await confirmSheet(page)
  await button(page, /^到访时间/).click()
  await confirmSheet(page)
  await button(page, '下一步').click()
  await page.getByLabel('客户名').fill(name)
}

/** Waits until the page is on top and the address has changed. The address changes only after the page is painted. */
export async function waitForTopPage(page: Page, path: string): Promise<void> {
  await page.locator(`[data-path="${path}"]:not([inert])`).waitFor()
  await page.waitForFunction(path => location.hash.split('?')[0] === `#${path}`, path)
}
