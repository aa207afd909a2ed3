import type { Query, QueryFor } from '../query'
import type { Hears, OpenPage, PageSettings } from './page'
import { nextTick, shallowReactive } from 'vue'
import { minimize, onAppHide, onAppShow } from '../app'
import { createHook } from '../events'
import { within } from '../patience'
import { splitAddress, withQuery } from '../query'
import { dropSecondTap, holdTaps, watchTaps } from '../taps'
import { askedAddress, askedBeneath, showAddress, watchAddress } from './address'
import { codeOf, fetchCode, firstPath, knowPages, mayExist, settingsOf } from './code'
import { drawn, move, rested } from './motion'
import { addHook, appLayer, createPage, runHook, usePage } from './page'

type JumpKind = 'navigate' | 'redirect' | 'relaunch' | 'back'
interface Jump { kind: JumpKind, address?: string, path?: string, query?: Query }
interface Options {
  /** Gives the page to open for an address, at the start and when the user types one; without it the first page of the table. */
  first?: (asked?: string) => string | Promise<string>
  homes: () => string[]
  /** Gives the pages that the start does not need. Called when the first of them opens. */
  others?: () => Promise<Record<string, PageSettings>>
  /** Shows the user a loading sign while the code of a page is fetched. */
  waiting?: <T>(page: Promise<T>) => Promise<T>
  /** Called when the user waits for a page and its code cannot be fetched. `closesAll`: the page was to close all others. The jump rejects all the same. */
  missing?: (address: string, closesAll: boolean) => void
}

const stack: OpenPage[] = []
/** The stack, and above it pages that are still moving out of the picture. */
export const drawnPages = shallowReactive<OpenPage[]>([])

let homes: () => string[] = () => []
let waiting: NonNullable<Options['waiting']> = page => page
let missing: Options['missing']
let away = false

const before = createHook<[Jump]>()
const between = createHook()
const after = createHook<[{ kind: JumpKind }]>()
export const beforeJump = before.on
/** The pages above have ended, and the one beneath has not been shown yet. */
export const beforeReturn = between.on
export const afterJump = after.on

export const topPage = () => stack.at(-1)
/** Gives the answer of `task` if the page on top is still the same; else undefined, so that a late answer opens nothing over the page that the user has gone on to. */
export async function whileHere<T>(task: Promise<T>): Promise<T | undefined> {
  const page = topPage()
  const answer = await task
  return topPage() === page ? answer : undefined
}
/** The pages that the user has gone back from. */
const left = new WeakSet<OpenPage>()
/** Remembers the page on top. The function that it gives answers true until the user goes back from that page; pages that open above it change nothing. */
export function waitHere(): () => boolean {
  const page = topPage()
  return () => !page || !left.has(page)
}
/**
 * For a jump at the end of slow work, such as `back()` after saving: it must start from the page that began the work.
 * While another page covers that one, the jump waits until it shows again. If it has closed, the jump never happens.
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
const firstHome = () => homes()[0] ?? firstPath()
/** What lay beneath before the browser loaded the app anew; it opens again on the way back. */
let former: string[] = []

// ── Jumps wait for one another ──────────────────────────────────────────────

let last: Promise<void> = Promise.resolve()
let opening = ''
/** Set while the code of a page is fetched. It ends the wait when the user goes back or opens another page. */
let giveUp: (() => void) | undefined

/** The user stays: a page that is still being loaded does not open any more. */
export const stay = () => giveUp?.()

function queue(jump: () => Promise<void>): Promise<void> {
  giveUp?.()
  const done = last.then(jump)
  last = done.catch(() => {})
  return done
}

/** For pages that the app opens by itself: after this they come above the page that the user is waiting for, not in its place. */
export const afterOpening = () => last

export function navigate<Address extends string>(address: Address, query?: QueryFor<Address>, hears?: Hears): Promise<void> {
  const asked = withQuery(address, query)
  if (asked === opening)
    return last
  opening = asked
  dropSecondTap()
  return queue(() => open('navigate', asked, hears)).finally(() => {
    if (opening === asked)
      opening = ''
  })
}

/** Ignores taps while a page closes, so that none reaches the page beneath. While the code of `next` is still to be fetched, the user can tap something else. */
function closing(jump: () => Promise<void>, next?: string): Promise<void> {
  const done = queue(jump)
  if (!next || codeOf(next))
    holdTaps(done.then(() => leaving))
  return done
}

function replace(kind: 'redirect' | 'relaunch', address: string): Promise<void> {
  return closing(() => open(kind, address), address)
}
export function redirect<Address extends string>(address: Address, query?: QueryFor<Address>): Promise<void> {
  return replace('redirect', withQuery(address, query))
}
export function relaunch<Address extends string>(address: Address, query?: QueryFor<Address>): Promise<void> {
  former = []
  return replace('relaunch', withQuery(address, query))
}

/** The movement of the page that was closed last. */
let leaving: Promise<void> = Promise.resolve()

/** The address that the back key opens when only one page is open: the page below it before the app was reloaded, else the first home page. */
const reopenedByBack = (n = 1) => stack.length < 2 ? former.at(-n) ?? firstHome() : undefined
export const back = (n = 1) => closing(() => leave(n), reopenedByBack(n))

async function leave(n = 1): Promise<void> {
  const next = reopenedByBack(n)
  if (next) {
    former = former.slice(0, -n)
    if (!await fetchForJump(next, true))
      return
    stack.forEach(page => left.add(page))
    return enter('relaunch', next)
  }
  const top = stack.at(-1)!
  const ending = stack.slice(-Math.min(n, stack.length - 1)).reverse()
  ending.forEach(page => left.add(page))
  before.run({ kind: 'back' })
  for (const page of ending) {
    close(page)
    if (page !== top)
      erase(page)
  }
  // The pages that close may send or store something at their end. That must come before the page beneath goes on.
  await nextTick()
  between.run()
  hideCovered()
  leaving = move(top, 'out').then(() => erase(top))
  show()
  await drawn()
  tellBrowser()
  after.run({ kind: 'back' })
}

/** The code comes first: an unknown page or a failed download closes nothing. Nothing opens that was given up meanwhile. */
async function open(kind: JumpKind, address: string, hears?: Hears): Promise<void> {
  if (await fetchForJump(address, kind === 'relaunch'))
    await enter(kind, address, hears)
}

async function enter(kind: JumpKind, address: string, hears?: Hears): Promise<void> {
  const { path, query } = splitAddress(address)
  const page = createPage(path, query, settingsOf(address)!, codeOf(address)!, hears)
  before.run({ kind, address, path, query })
  if (kind === 'navigate')
    hide()
  const closing = kind === 'relaunch' ? [...stack].reverse() : kind === 'redirect' ? stack.slice(-1) : []
  closing.forEach(close)

  stack.push(page)
  drawnPages.push(page)
  closing.forEach(erase)
  await nextTick()
  runHook(page, 'load')
  show()
  if (kind === 'navigate')
    move(page, 'in').then(hideCovered)
  else
    hideCovered()
  // Browsers are slow to change the address, so the page is drawn first. A page that replaces another waits less, because taps are usually ignored until this is done.
  await (kind === 'navigate' ? rested() : drawn())
  tellBrowser()
  runHook(page, 'ready')
  after.run({ kind })
}

/** On a stalled connection browsers wait for minutes. The app gives up sooner, except for its first page. */
const CODE_MS = 20000
/** Fetches the code of a page before the jump to it, so that the jump itself need not wait and the user cannot give it up. */
export const fetchAhead = (address: string) => stack.length ? within(CODE_MS, fetchCode(address)) : fetchCode(address)

/** Fetches the code of a page. False when the user has given up the wait, which is not possible for the app's first page. */
async function fetchForJump(address: string, closesAll = false): Promise<boolean> {
  if (codeOf(address))
    return true
  const code = fetchAhead(address).then(() => true)
  const givenUp = new Promise<false>(resolve => giveUp = () => resolve(false))
  try {
    return await (stack.length ? waiting(Promise.race([code, givenUp])) : code)
  }
  catch (error) {
    if (mayExist(address))
      missing?.(address, closesAll)
    throw error
  }
  finally {
    giveUp = undefined
  }
}

/** Fetches the code of a page before the app does other work for it, which would be in vain if the page cannot open. False when the user has given up the wait; rejects as the jump would. */
export async function waitForPage(address: string): Promise<boolean> {
  let isThere = false
  await queue(async () => void (isThere = await fetchForJump(address)))
  return isThere
}

function tellBrowser(): void {
  const addresses = stack.map(({ path, query }) => withQuery(path, query))
  showAddress(addresses.pop()!, [...former, ...addresses])
}

// ── What the jumps are made of ──────────────────────────────────────────────

function show(): void {
  const top = stack.at(-1)
  if (!top || top.shown || away)
    return
  top.shown = true
  dropSecondTap()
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

/** Takes covered pages out of the picture; they stay laid out, else they would lose where they were scrolled to. */
function hideCovered(): void {
  let covered = false
  for (const page of [...stack].reverse()) {
    page.visible = !covered
    covered ||= !page.settings.seeThrough
  }
}

// ── Back press ──────────────────────────────────────────────────────────────

export async function pressBack(): Promise<void> {
  if (giveUp) {
    giveUp()
    if (!topPage()?.settings.leadsOn)
      return
  }
  await closing(async () => {
    const top = topPage()
    const handlers = [...top?.backHandlers ?? [], ...appLayer.backHandlers].reverse()
    if (!top || handlers.some(stay => stay() === true))
      return
    if (top.settings.quits || (stack.length + former.length === 1 && homes().includes(top.path)))
      minimize()
    else
      await leave()
  }, reopenedByBack())
}

// ── Start ───────────────────────────────────────────────────────────────────

export async function definePages(pages: Record<string, PageSettings>, options: Options): Promise<void> {
  knowPages(pages, options.others)
  homes = options.homes
  waiting = options.waiting ?? waiting
  missing = options.missing
  appLayer.frame = document.getElementById('app')
  watchTaps()
  watchAddress({
    backPress: pressBack,
    typed: async (address) => {
      const allowed = await options.first?.(address) ?? address
      await relaunch(allowed).catch(() => {})
      tellBrowser()
    },
  })
  onAppHide(() => {
    hide()
    away = true
  })
  onAppShow(() => {
    away = false
    show()
  })
  await queue(async () => {
    const asked = askedAddress()
    const first = await options.first?.(asked || undefined) ?? firstPath()
    if (first === asked)
      former = askedBeneath()
    await open('relaunch', first).catch(() => open('relaunch', firstHome()))
  })
}
