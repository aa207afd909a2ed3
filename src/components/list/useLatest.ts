import { ref, shallowRef } from 'vue'
import { getPageCache } from './pageCache'

interface Options {
  cacheKey?: string
  /** Returns the part of the data that the page itself changes. If this part changes during the request, the answer may be outdated, and `load` sends the request again. */
  shown?: () => unknown
}

/**
 * Loads data for a page. If `load` is called again before the answer has arrived, only the newest call counts. The
 * answer to the older call is ignored, and that call returns undefined. So code that depends on an answer belongs in
 * `request`, or has to check the result of `load` first.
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

  /** For other content, such as another tab or customer: removes the old data at once, before the new data arrive. */
  function reset(...input: In): Promise<Out | undefined> {
    data.value = error.value = undefined
    return load(...input)
  }

  return { data, loading, error, load, reset }
}
