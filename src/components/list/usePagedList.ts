import type { PageOf } from '@/api/page'
import { reactive, shallowRef } from 'vue'
import { getPageCache } from './pageCache'

export interface PagedList<T> {
  list: T[]
  loading: boolean
  /** The last page has been read. */
  isCompleted: boolean
  /** The newest request failed; `more` asks for the same page again. */
  failed: boolean
  /** Why the request has failed. */
  error?: unknown
  total: number
  /** `total` belongs to the current filter, and has been loaded. */
  isCounted: boolean
  more: () => Promise<void>
  /** For another filter: starts again at the first page. The old rows stay until that page has arrived; `clear` removes them at once. */
  reset: (options?: { clear?: boolean }) => Promise<void>
  /** Call it when the user comes back to the list: loads its pages again, without moving the rows. Before the first `reset` it does nothing. */
  refresh: () => Promise<void>
  /** Removes a row that the server no longer has in this list, and loads the row that takes its place. */
  remove: (row: T) => Promise<void>
}

interface Options<T> {
  size?: number
  /** Returns what identifies a row; by default its `id`. */
  keyOf?: (row: T) => unknown
  /** A name for this filter. The first page is kept under it, and shown at once when the list is opened with the same filter again. */
  cacheKey?: () => string
}

/** When the user comes back to a long list, this many of its pages are loaded with one request. */
const PAGES_PER_REQUEST = 10

/**
 * A list that loads page by page. Call `reset` at the start, and `more` when the user comes near the end. After a
 * failure the same page is tried again, and only the newest call counts. A row that has moved to another page
 * meanwhile is not shown twice.
 */
export function usePagedList<T>(
  request: (page: { page: number, size: number }) => Promise<PageOf<T> | null | undefined>,
  { size = 10, keyOf = row => (row as { id?: unknown } | undefined)?.id ?? row, cacheKey = () => '' }: Options<T> = {},
): PagedList<T> {
  const getCache = () => getPageCache<{ list: T[], total: number }>(cacheKey())
  const cached = getCache().data
  const rows = shallowRef(cached?.list ?? [])
  /** After a row was removed, `nextPage` is the last loaded page again. */
  let loadedPages = 0
  let nextPage = 1
  let lastRequestedPage = 1
  /** The rows in the list may have changed on the server. */
  let stale = false
  /** The server gives fewer rows at once than `PAGES_PER_REQUEST` pages have. */
  let isLimited = false
  let lastRequestId = 0

  const withoutDuplicates = (list: T[]) => [...new Map(list.map(row => [keyOf(row), row])).values()]

  /** `quiet`: the user does not wait for it, so neither loading nor a failure is shown. */
  async function load(first: number, last: number, quiet = false): Promise<void> {
    const requestId = ++lastRequestId
    const cache = getCache()
    const shown = rows.value
    lastRequestedPage = last
    if (!quiet)
      Object.assign(state, { loading: true, failed: false })
    try {
      const bundle = first === 1 && last > PAGES_PER_REQUEST && !isLimited ? PAGES_PER_REQUEST : 1
      const end = Math.ceil(last / bundle)
      const numbers = Array.from({ length: end - first + 1 }, (_, at) => first + at)
      const answers = await Promise.all(numbers.map(page => request({ page, size: size * bundle })))
      if (requestId !== lastRequestId)
        return
      // A row was changed or removed during the request: the answer may still contain the old row.
      if (first === 1 && rows.value !== shown)
        return await load(first, last, quiet)
      // An answer without data is an empty list.
      const pages = answers.map(answer => answer ?? {})
      if (bundle > 1 && (pages[0]!.content?.length ?? 0) < size * bundle) {
        isLimited = true
        return await load(first, last, quiet)
      }
      const before = first === 1 ? [] : rows.value
      rows.value = withoutDuplicates([...before, ...pages.flatMap(({ content }) => content ?? [])])
      loadedPages = end * bundle
      nextPage = loadedPages + 1
      stale &&= first > 1
      const { content, totalPages, total } = pages.at(-1)!
      state.total = Number(total ?? state.total)
      if (first === 1)
        cache.save({ list: rows.value.slice(0, size), total: state.total })
      // Without a total, a server may also give all rows at once, whichever page is asked for.
      const isLast = (content?.length ?? 0) < size * bundle || rows.value.length === before.length
      state.isCompleted = totalPages == null ? isLast : end >= Number(totalPages)
    }
    catch (error) {
      if (requestId === lastRequestId)
        Object.assign(state, { failed: !quiet, error })
    }
    finally {
      if (requestId === lastRequestId)
        state.loading = false
    }
  }

  /** The last page that is in the list or is being loaded. */
  const getLastPage = () => Math.max(1, state.loading ? lastRequestedPage : loadedPages)

  const state = reactive({
    list: rows,
    loading: false,
    isCompleted: false,
    failed: false,
    error: undefined as unknown,
    total: cached?.total ?? 0,
    more: async () => {
      if (!state.loading && !state.isCompleted)
        await load(stale ? 1 : nextPage, nextPage)
    },
    reset: async ({ clear = false } = {}) => {
      if (clear)
        Object.assign(state, { list: [], ...getCache().data })
      state.isCompleted = false
      loadedPages = 0
      nextPage = 1
      await load(1, 1)
    },
    refresh: async () => {
      if (!lastRequestId || (state.loading && nextPage === 1))
        return
      stale = loadedPages > 0
      await load(1, getLastPage(), stale && !state.loading)
    },
    remove: async (row: T) => {
      rows.value = rows.value.filter(other => keyOf(other) !== keyOf(row))
      state.total--
      const last = getLastPage()
      nextPage = Math.max(1, loadedPages)
      if (!state.isCompleted)
        await load(stale ? 1 : nextPage, last, !state.loading)
    },
    get isCounted(): boolean {
      return rows.value.length > 0 || !(state.loading || state.failed)
    },
  }) as unknown as PagedList<T>
  return state
}
