import type { Query, QueryFor } from '../query'
import type { Listeners, OpenPage, PageSettings } from './page'
import { nextTick, shallowReactive } from 'vue'
import { minimize, onAppHide, onAppShow } from '../app'
import { createEventHook } from '../events'
import { splitAddress, withQuery } from '../query'
import { blockTaps, ignoreSecondTap, watchTaps } from '../taps'
import { withTimeout } from '../timeout'
import { getAddressesBeneath, getBrowserAddress, showAddress, watchAddress } from './address'
import { animatePage, waitForIdle, waitForPaint } from './motion'
import { addHook, appLayer, createPage, runHook, usePage } from './page'
import { fetchCode, firstPath, getFetchedCode, mayExist, registerPages, settingsOf } from './pageCode'

// The open pages, and the jumps between them: `navigate` opens a page above the others, `redirect` in place of the top page, and
// `relaunch` in place of all. `back` closes the top page; if it is the only one, another opens in its place (`getReopenedAddress`).
//
// Each jump waits for the one before it. A jump to a new page first fetches the page's code. Until then, no page opens or closes, and
// the next jump, the back key or `cancelOpening` cancels the jump: it resolves, but opens nothing. Only the app's first page can't be
// cancelled. If the code can't be fetched, the jump rejects. Once the code is there, nothing stops the jump, and this follows:
//   a page opens   `beforeJump`, `hide` of the page below or `unload` of those that close, `load`, `show`, new address, `ready`, `afterJump`
//   `back`         `beforeJump`, `unload` of the pages that close, `beforeReturn`, `show` of the page below, new address, `afterJump`
// While the app is in the background, `show` waits until the user returns.

type JumpKind = 'navigate' | 'redirect' | 'relaunch' | 'back'
interface Jump { kind: JumpKind, address?: string, path?: string, query?: Query }
interface Options {
  /** Returns the page to open for an address: at the start, and when the user types an address. Without this function, the app starts with the first page of the table. */
  resolveAddress?: (address?: string) => string | Promise<string>
  getHomes: () => string[]
  /** Whether the open page is the only one for this user. Then the back key leaves the website. */
  isOutsider?: () => boolean
  /** Gives the pages that the start does not need. Called when the first of them opens. */
  loadOthers?: () => Promise<Record<string, PageSettings>>
  /** Shows the user a loading sign while the code of a page is fetched. */
  withLoading?: <T>(page: Promise<T>) => Promise<T>
  /** Called when the user waits for a page and its code cannot be fetched. `closesAll`: the page would have closed all others. The jump rejects, too. */
  onMissingCode?: (address: string, closesAll: boolean) => void
}

const stack: OpenPage[] = []
/** The open pages, and above them the closed pages that are still moving off the screen. */
export const drawnPages = shallowReactive<OpenPage[]>([])

let getHomes: () => string[] = () => []
let isOutsider: Options['isOutsider']
let withLoading: NonNullable<Options['withLoading']> = page => page
let onMissingCode: Options['onMissingCode']
let isInBackground = false

const before = createEventHook<[Jump]>()
const between = createEventHook()
const after = createEventHook<[{ kind: JumpKind }]>()
export const beforeJump = before.on
/** Called when the app goes back to a page that is still open: the pages above it are closed, and it is not shown yet. */
export const beforeReturn = between.on
export const afterJump = after.on

export const topPage = () => stack.at(-1)
/** Returns the answer of `task` if the page on top is still the same, else undefined. So a late answer opens nothing above a page that the user has opened meanwhile. */
export async function whileHere<T>(task: Promise<T>): Promise<T | undefined> {
  const page = topPage()
  const answer = await task
  return topPage() === page ? answer : undefined
}
const closedByBack = new WeakSet<OpenPage>()
/** Remembers the page on top. The returned function returns true until the user goes back from that page, even if other pages open above it. */
export function trackTopPage(): () => boolean {
  const page = topPage()
  return () => !page || !closedByBack.has(page)
}
/**
 * For a jump at the end of slow work, such as `back()` after saving: it must start from the page that began the work.
 * While another page covers that page, the jump waits until that page is shown again. If that page has closed, the jump never happens.
 */
export function useOnTop(): (goOn: () => Promise<unknown>) => Promise<void> {
  const page = usePage()
  return async (goOn) => {
    if (topPage() === page)
      return void await goOn()
    const stop = addHook(page, 'show', () => {
      stop()
      goOn()
    })
  }
}
export const pageStack = () => stack.map(({ path, query }) => ({ path, query }))
const firstHome = () => getHomes()[0] ?? firstPath()
/** The addresses of the pages that were below the top page before the browser reloaded the app. They open again when the user goes back. */
let addressesBeforeReload: string[] = []

// ── Jumps wait for one another ──────────────────────────────────────────────

let lastJump: Promise<void> = Promise.resolve()
let openingAddress = ''
/** Set while the code of a page is fetched. */
let cancelWait: (() => void) | undefined

/** A page that is still being loaded does not open any more. */
export const cancelOpening = () => cancelWait?.()

function queue(jump: () => Promise<void>): Promise<void> {
  cancelWait?.()
  const done = lastJump.then(jump)
  lastJump = done.catch(() => {})
  return done
}

/** Wait for this before the app opens a page by itself. Otherwise that page would open instead of the page that the user is waiting for. */
export const waitForJumps = () => lastJump

export function navigate<Address extends string>(address: Address, query?: QueryFor<Address>, listeners?: Listeners): Promise<void> {
  const fullAddress = withQuery(address, query)
  if (fullAddress === openingAddress)
    return lastJump
  openingAddress = fullAddress
  ignoreSecondTap()
  return queue(() => open('navigate', fullAddress, listeners)).finally(() => {
    if (openingAddress === fullAddress)
      openingAddress = ''
  })
}

/** Ignores taps while a page closes, so that no tap reaches the page below. But if the code of `next` must still be fetched, the user can tap something else. */
function queueClosing(jump: () => Promise<void>, next?: string): Promise<void> {
  const done = queue(jump)
  if (!next || getFetchedCode(next))
    blockTaps(done.then(() => closeAnimation))
  return done
}

function replace(kind: 'redirect' | 'relaunch', address: string): Promise<void> {
  return queueClosing(() => open(kind, address), address)
}
export function redirect<Address extends string>(address: Address, query?: QueryFor<Address>): Promise<void> {
  return replace('redirect', withQuery(address, query))
}
export function relaunch<Address extends string>(address: Address, query?: QueryFor<Address>): Promise<void> {
  addressesBeforeReload = []
  return replace('relaunch', withQuery(address, query))
}

/** The movement of the page that was closed last. */
let closeAnimation: Promise<void> = Promise.resolve()

/** The address that the back key opens when only one page is open. It is the page that was below this page before the app was reloaded, else the first home page. */
const getReopenedAddress = (n = 1) => stack.length < 2 ? addressesBeforeReload.at(-n) ?? firstHome() : undefined
/** The paths of the pages that `back` can open, the nearest first. */
export function pathsBeneath(): string[] {
  const addresses = stack.length < 2 ? addressesBeforeReload : stack.slice(0, -1).map(({ path }) => path)
  return addresses.map(address => splitAddress(address).path).reverse()
}
export const back = (n = 1) => queueClosing(() => goBack(n), getReopenedAddress(n))

async function goBack(n = 1): Promise<void> {
  const next = getReopenedAddress(n)
  if (next) {
    addressesBeforeReload = addressesBeforeReload.slice(0, -n)
    if (!await fetchForJump(next, true))
      return
    stack.forEach(page => closedByBack.add(page))
    return openFetched('relaunch', next)
  }
  const top = stack.at(-1)!
  const ending = stack.slice(-Math.min(n, stack.length - 1)).reverse()
  ending.forEach(page => closedByBack.add(page))
  before.run({ kind: 'back' })
  for (const page of ending) {
    close(page)
    if (page !== top)
      erase(page)
  }
  // The closing pages may still send or store something. That must happen before the page below continues.
  await nextTick()
  between.run()
  hideCovered()
  closeAnimation = animatePage(top, 'out').then(() => erase(top))
  show()
  await waitForPaint()
  updateBrowserAddress()
  after.run({ kind: 'back' })
}

async function open(kind: JumpKind, address: string, listeners?: Listeners): Promise<void> {
  if (await fetchForJump(address, kind === 'relaunch'))
    await openFetched(kind, address, listeners)
}

async function openFetched(kind: JumpKind, address: string, listeners?: Listeners): Promise<void> {
  const { path, query } = splitAddress(address)
  const page = createPage(path, query, settingsOf(address)!, getFetchedCode(address)!, listeners)
  before.run({ kind, address, path, query })
  if (kind === 'navigate')
    hide()
  const closingPages = kind === 'relaunch' ? [...stack].reverse() : kind === 'redirect' ? stack.slice(-1) : []
  closingPages.forEach(close)

  stack.push(page)
  drawnPages.push(page)
  closingPages.forEach(erase)
  await nextTick()
  runHook(page, 'load')
  show()
  page.opened = true
  if (kind === 'navigate')
    animatePage(page, 'in').then(hideCovered)
  else
    hideCovered()
  // Browsers are slow to change the address, so the page is drawn first. If it replaces another page, the address changes sooner: until then, most taps are ignored.
  await (kind === 'navigate' ? waitForIdle() : waitForPaint())
  updateBrowserAddress()
  runHook(page, 'ready')
  after.run({ kind })
}

/** On a stalled connection browsers wait for minutes. The app gives up sooner, except for its first page. */
const CODE_TIMEOUT_MS = 20000
/** Fetches the code of a page before the jump to it, so that the jump itself does not wait and the user cannot cancel it. */
export const prefetchPage = (address: string) => stack.length ? withTimeout(CODE_TIMEOUT_MS, fetchCode(address)) : fetchCode(address)

/** Fetches the code of a page. Returns false if the user cancels the wait. */
async function fetchForJump(address: string, closesAll = false): Promise<boolean> {
  if (getFetchedCode(address))
    return true
  const code = prefetchPage(address).then(() => true)
  const cancelled = new Promise<false>(resolve => cancelWait = () => resolve(false))
  try {
    return await (stack.length ? withLoading(Promise.race([code, cancelled])) : code)
  }
  catch (error) {
    if (mayExist(address))
      onMissingCode?.(address, closesAll)
    throw error
  }
  finally {
    cancelWait = undefined
  }
}

/** Call this before other work that would be useless if the page cannot open. Returns false if the user cancels the wait. Rejects if the page's code cannot be fetched. */
export async function waitForPage(address: string): Promise<boolean> {
  let isFetched = false
  await queue(async () => void (isFetched = await fetchForJump(address)))
  return isFetched
}

function updateBrowserAddress(): void {
  const addresses = stack.map(({ path, query }) => withQuery(path, query))
  showAddress(addresses.pop()!, [...addressesBeforeReload, ...addresses])
}

// ── The steps of a jump ─────────────────────────────────────────────────────

function show(): void {
  const top = stack.at(-1)
  if (!top || top.shown || isInBackground)
    return
  top.shown = true
  ignoreSecondTap()
  runHook(top, 'show')
}

function hide(): void {
  const top = stack.at(-1)
  if (!top?.shown)
    return
  runHook(top, 'hide')
  top.shown = false
}

/** The page is still on the stack while its `unload` hooks run. */
function close(page: OpenPage): void {
  runHook(page, 'unload')
  page.shown = false
  stack.splice(stack.indexOf(page), 1)
}

function erase(page: OpenPage): void {
  drawnPages.splice(drawnPages.indexOf(page), 1)
}

/** Hides covered pages. They keep their layout, or they would lose their scroll positions. */
function hideCovered(): void {
  let covered = false
  for (const page of [...stack].reverse()) {
    page.visible = !covered
    covered ||= !page.settings.seeThrough
  }
}

// ── Back press ──────────────────────────────────────────────────────────────

export async function pressBack(): Promise<void> {
  if (cancelWait) {
    cancelWait()
    if (!topPage()?.settings.onlyRedirects)
      return
  }
  await queueClosing(async () => {
    const top = topPage()
    const handlers = [...top?.backHandlers ?? [], ...appLayer.backHandlers].reverse()
    if (!top || handlers.some(handler => handler() === true))
      return
    const isLast = stack.length + addressesBeforeReload.length === 1
    if (top.settings.exitsOnBack || (isLast && getHomes().includes(top.path)))
      minimize()
    // Goes back through the entries that taps have added to the browser's history.
    else if (isLast && isOutsider?.())
      history.back()
    else
      await goBack()
  }, getReopenedAddress())
}

// ── Start ───────────────────────────────────────────────────────────────────

export async function definePages(pages: Record<string, PageSettings>, options: Options): Promise<void> {
  registerPages(pages, options.loadOthers)
  getHomes = options.getHomes
  isOutsider = options.isOutsider
  withLoading = options.withLoading ?? withLoading
  onMissingCode = options.onMissingCode
  appLayer.frame = document.getElementById('app')
  watchTaps()
  watchAddress({
    onBack: pressBack,
    onTyped: async (address) => {
      const allowed = await options.resolveAddress?.(address) ?? address
      await relaunch(allowed).catch(() => {})
      updateBrowserAddress()
    },
  })
  onAppHide(() => {
    hide()
    isInBackground = true
  })
  onAppShow(() => {
    isInBackground = false
    show()
  })
  await queue(async () => {
    const address = getBrowserAddress()
    const first = await options.resolveAddress?.(address || undefined) ?? firstPath()
    if (first === address)
      addressesBeforeReload = getAddressesBeneath()
    await open('relaunch', first).catch((error) => {
      // Outsiders have no home page. Another page would only take the link away from them.
      if (isOutsider?.())
        throw error
      return open('relaunch', firstHome())
    })
  })
}
