import { ref, shallowRef } from 'vue'
import { getPageCache } from './pageCache'

interface Options {
  cacheKey?: string
  /** What the page shows of the answer and changes itself. If it changes during the request, the answer may be older, and `load` asks again. */
  shown?: () => unknown
}

/**
 * Loads data for a page. If `load` is called again before the answer has come, only the newest call counts: the
 * answer to the older one is dropped, and its `load` gives undefined. So what depends on an answer belongs in
 * `request`, or has to check first what `load` gave.
 */
export function useLatest<In extends unknown[], Out>(request: (...input: In) => Promise<Out>, { cacheKey = '', shown }: Options = {}) {
  const cache = getPageCache<Out>(cacheKey)
  const data = shallowRef(cache.data)
  const loading = ref(false)
  const error = shallowRef<unknown>()
  let lastRequestId = 0

  async function load(...input: In): Promise<Out | undefined> {
    const requestId = ++lastRequestId
    const before = JSON.stringify(shown?.())
    loading.value = true
    try {
      const answer = await request(...input)
      if (requestId !== lastRequestId)
        return
      if (JSON.stringify(shown?.()) !== before)
        return await load(...input)
      error.value = undefined
      cache.save(answer)
      return data.value = answer
    }
    catch (reason) {
      if (requestId === lastRequestId)
        error.value = reason
    }
    finally {
      if (requestId === lastRequestId)
        loading.value = false
    }
  }

  /** For another choice: the old data disappear at once, not only when the new ones arrive. */
  function reset(...input: In): Promise<Out | undefined> {
    data.value = error.value = undefined
    return load(...input)
  }

  return { data, loading, error, load, reset }
}
