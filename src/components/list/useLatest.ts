import { ref, shallowRef } from 'vue'
import { lastSeen } from './lastSeen'

/**
 * What one request gives. The newest call wins: an answer that a later one has
 * overtaken is dropped, and its `load` gives nothing. What follows from an answer
 * belongs into the request, or after a look at what `load` gave.
 */
export function useLatest<In extends unknown[], Out>(request: (...input: In) => Promise<Out>, { keep = '' } = {}) {
  const seen = lastSeen<Out>(keep)
  const data = shallowRef(seen.data)
  const loading = ref(false)
  const error = shallowRef<unknown>()
  let newest = 0

  async function load(...input: In): Promise<Out | undefined> {
    const own = ++newest
    loading.value = true
    try {
      const answer = await request(...input)
      if (own !== newest)
        return
      error.value = undefined
      seen.keep(answer)
      return data.value = answer
    }
    catch (reason) {
      if (own === newest)
        error.value = reason
    }
    finally {
      if (own === newest)
        loading.value = false
    }
  }

  /** For another choice: what stands there goes at once. */
  function reset(...input: In): Promise<Out | undefined> {
    data.value = error.value = undefined
    return load(...input)
  }

  return { data, loading, error, load, reset }
}
