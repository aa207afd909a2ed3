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
  /** The address to open at start; without it the first page of the table. */
  first?: (asked?: string) => string | Promise<string>
  homes: () => string[]
  /** Pages that the start can do without: fetched with the first of them. */
  others?: () => Promise<Record<string, PageSettings>>
  /** Shows that a page is still fetched, to whoever waits for it. */
  waiting?: <T>(page: Promise<T>) => Promise<T>
  /** Hears of a page that somebody waits for and whose code could not be fetched, and whether it closes all others. The jump rejects all the same. */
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
/** What was asked for on the page on top; nothing once the user has left that: no late answer opens a page over the next one. */
export async function whileHere<T>(task: Promise<T>): Promise<T | undefined> {
  const page = topPage()
  const answer = await task
  return topPage() === page ? answer : undefined
}
/** The pages that the user has gone back from. */
const left = new WeakSet<OpenPage>()
/** Tells later whether the user has not gone back from the page on top; what opens above it does not count. */
export function waitHere(): () => boolean {
  const page = topPage()
  return () => !page || !left.has(page)
}
/**
 * For what ends late: closes, replaces or covers the page that began it, and no other one. While
 * something lies over that page, this waits until it shows again; once it has closed, for ever.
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
/** While a page's code is fetched: whoever goes back, or on to another, waits for it no more. */
let giveUp: (() => void) | undefined

/** The user stays: a page that is still fetched does not open any more. */
export const stay = () => giveUp?.()

function queue(jump: () => Promise<void>): Promise<void> {
  giveUp?.()
  const done = last.then(jump)
  last = done.catch(() => {})
  return done
}

/** For what opens unasked: it comes after the page that somebody waits for, not in its place. */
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

/** No tap falls through a page that closes. While the `next` one's code is fetched, something else can be tapped. */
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

/** What the way back leads to, where no page lies beneath. */
const beneath = (n = 1) => stack.length < 2 ? former.at(-n) ?? firstHome() : undefined
export const back = (n = 1) => closing(() => leave(n), beneath(n))

async function leave(n = 1): Promise<void> {
  const next = beneath(n)
  if (next) {
    former = former.slice(0, -n)
    return open('relaunch', next)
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
  // The last words of those that close go out first.
  await nextTick()
  between.run()
  settle()
  leaving = move(top, 'out').then(() => erase(top))
  show()
  await drawn()
  tellBrowser()
  after.run({ kind: 'back' })
}

/** The code comes first: an unknown page or a failed download closes nothing. Nothing opens that was given up meanwhile. */
async function open(kind: JumpKind, address: string, hears?: Hears): Promise<void> {
  if (await isFetched(address, kind === 'relaunch'))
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
    move(page, 'in').then(settle)
  else
    settle()
  // Browsers take their time over the address, so the page comes first. A page that takes another's place waits less: nobody can tap meanwhile.
  await (kind === 'navigate' ? rested() : drawn())
  tellBrowser()
  runHook(page, 'ready')
  after.run({ kind })
}

/** A stalled line keeps browsers waiting for minutes. The start waits as long. */
const CODE_MS = 20000
/** Ahead of a jump that must not be given up. */
export const fetchAhead = (address: string) => stack.length ? within(CODE_MS, fetchCode(address)) : fetchCode(address)

/** False for a page that was given up; the first one cannot be. */
async function isFetched(address: string, closesAll = false): Promise<boolean> {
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

/** Before something is done for a page that may not open: false when it was given up. Rejects like the jump would. */
export async function fetchPage(address: string): Promise<boolean> {
  let isThere = false
  await queue(async () => void (isThere = await isFetched(address)))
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

/** The page still stands on the stack while it hears of its end. */
function close(page: OpenPage): void {
  runHook(page, 'unload')
  page.shown = false
  stack.splice(stack.indexOf(page), 1)
}

function erase(page: OpenPage): void {
  drawnPages.splice(drawnPages.indexOf(page), 1)
}

/** Takes covered pages out of the picture; they stay laid out, else they would lose where they were scrolled to. */
function settle(): void {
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
  }, beneath())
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
