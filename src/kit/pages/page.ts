import type { Component, InjectionKey, Ref } from 'vue'
import type { Query } from '../query'
import { inject, markRaw, onScopeDispose, readonly, shallowReactive, shallowRef, toRef, watch } from 'vue'
import { createEventHook, reportError } from '../events'

export interface PageSettings {
  load: () => Promise<Component>
  title?: string
  /** The page below stays visible. */
  seeThrough?: true
  enter?: { kind: 'none' | 'fade' | 'fromTop', ms: number }
  /** The keyboard pushes the page up instead of shortening it. */
  keyboard?: 'pan'
  swipeBack?: false
  /** A user who presses back while the next page is still loading leaves this page, too. */
  onlyRedirects?: true
  exitsOnBack?: true
}

export type Listeners = Record<string, (data?: any) => void>
export type Hook = 'load' | 'show' | 'ready' | 'hide' | 'unload'

/** Everything that the stack stores about one open page. */
export interface OpenPage {
  id: number
  path: string
  query: Query
  settings: PageSettings
  component: Component
  listeners: Listeners
  hooks: Record<Hook, ((query: Query) => void)[]>
  backHandlers: (() => unknown)[]
  /** False until the jump that opens the page has shown it. */
  opened: boolean
  /** Between `show` and `hide`. */
  shown: boolean
  /** True for the top page, and for the pages below it while it moves or is see-through. */
  visible: boolean
  frame: HTMLElement | null
  /** The page could not be drawn. Each further attempt uses a new frame. */
  failed: boolean
  attempt: number
}

let lastId = 0

export function createPage(path: string, query: Query, settings: PageSettings, component: Component, listeners: Listeners = {}): OpenPage {
  return shallowReactive({
    id: ++lastId,
    path,
    query,
    settings,
    component: markRaw(component),
    listeners,
    hooks: { load: [], show: [], ready: [], hide: [], unload: [] },
    backHandlers: [],
    opened: false,
    shown: false,
    visible: true,
    frame: null,
    failed: false,
    attempt: 1,
  })
}

/** The layer above all pages. The back key closes its popups first, and it is never hidden. */
export const appLayer = createPage('', {}, { load: async () => ({}) }, {})
appLayer.shown = true

export const pageKey: InjectionKey<OpenPage> = Symbol('page')
export const usePage = () => inject(pageKey, appLayer)

const hookRan = createEventHook<[Hook, OpenPage]>()
/** The listener is called for every hook of every page, after the page's own functions. */
export const watchPageHooks = hookRan.on

export function runHook(page: OpenPage, hook: Hook): void {
  for (const fn of [...page.hooks[hook]]) {
    try {
      fn(page.query)
    }
    catch (error) {
      console.error(`${hook} of ${page.path}`, error)
      reportError(error)
    }
  }
  hookRan.run(hook, page)
}

export const attachFrame = (page: OpenPage, frame: HTMLElement) => void (page.frame = frame)

function addTo<T>(list: T[], entry: T): () => void {
  list.push(entry)
  return () => void (list.includes(entry) && list.splice(list.indexOf(entry), 1))
}

export const addHook = (page: OpenPage, hook: Hook, fn: (query: Query) => void) => addTo(page.hooks[hook], fn)

function subscribe(hook: Hook, fn: (query: Query) => void): void {
  onScopeDispose(addHook(usePage(), hook, fn))
}

export const onLoad = <Q = Query>(fn: (query: Q) => void) => subscribe('load', fn as (query: Query) => void)
export const onShow = (fn: () => void) => subscribe('show', fn)
/** Calls `fn` when the user comes back to this page, but not when it opens. */
export function onReturn(fn: () => void): void {
  const page = usePage()
  onShow(() => page.opened && fn())
}
export const onHide = (fn: () => void) => subscribe('hide', fn)
export const onUnload = (fn: () => void) => subscribe('unload', fn)

/**
 * The handler that was added last is called first. If a handler returns true, the page stays open.
 * With `active`, the handler is called only while `active()` is true, and counts as added when `active()` became true.
 */
export function onBackPress(handler: () => unknown, active: () => boolean = () => true): void {
  const { backHandlers } = usePage()
  const stop = shallowRef(() => {})
  watch(active, (now) => {
    stop.value()
    stop.value = now ? addTo(backHandlers, handler) : () => {}
  }, { immediate: true, flush: 'sync' })
  onScopeDispose(() => stop.value())
}

/** The back press closes a menu or a sheet before it closes the page. */
export function closeOnBack(open: Ref<boolean>) {
  return onBackPress(() => {
    open.value = false
    return true
  }, () => open.value)
}

export const useQuery = <Q = Query>() => usePage().query as Q
export const usePageShown = () => readonly(toRef(usePage(), 'shown'))
export const usePageFrame = () => toRef(usePage(), 'frame')

/** Returns a function that calls a listener of the page that opened this one. These listeners are passed to `navigate`. */
export function useOpener(): (name: string, data?: unknown) => void {
  const { listeners } = usePage()
  return (name, data) => listeners[name]?.(data)
}
