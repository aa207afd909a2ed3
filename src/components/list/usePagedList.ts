import type { PageOf } from '@/api/page'
import { reactive, shallowRef } from 'vue'

export interface PagedList<T> {
  list: T[]
  loading: boolean
  /** The last page has been read. */
  isCompleted: boolean
  /** The newest request failed; `more` asks for the same page again. */
  failed: boolean
  total: number
  more: () => Promise<void>
  /** Starts again at the first page; the rows stay until it has arrived, unless told to go. */
  reset: (options?: { clear?: boolean }) => Promise<void>
}

/**
 * Pages of a list, joined. Call `reset` to start, and `more` at the foot. The
 * page number moves on only after success, and what a reset has overtaken is dropped.
 */
export function usePagedList<T>(request: (page: { page: number, size: number }) => Promise<PageOf<T>>, { size = 10 } = {}): PagedList<T> {
  const rows = shallowRef<T[]>([])
  let next = 1
  let run = 0

  async function load(page: number): Promise<void> {
    const own = ++run
    state.loading = true
    state.failed = false
    try {
      const { content = [], totalPages, total } = await request({ page, size })
      if (own !== run)
        return
      rows.value = page === 1 ? content : [...rows.value, ...content]
      next = page + 1
      state.total = Number(total ?? state.total)
      state.isCompleted = totalPages === undefined ? content.length < size : page >= Number(totalPages)
    }
    catch {
      if (own === run)
        state.failed = true
    }
    finally {
      if (own === run)
        state.loading = false
    }
  }

  const state = reactive({
    list: rows,
    loading: false,
    isCompleted: false,
    failed: false,
    total: 0,
    more: async () => {
      if (!state.loading && !state.isCompleted)
        await load(next)
    },
    reset: async ({ clear = false } = {}) => {
      if (clear)
        rows.value = []
      state.isCompleted = false
      next = 1
      await load(next)
    },
  }) as unknown as PagedList<T>
  return state
}
