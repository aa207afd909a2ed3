import { reactive } from 'vue'

/** Sends the request for each id only once, and again after a failure. The answers are kept by id. */
export function useCachedRequest<Answer>(request: (id: string) => Promise<Answer>) {
  const answers = reactive(new Map<string, Answer>()) as Map<string, Answer>
  const errors = reactive(new Map<string, unknown>())
  const requestedIds = new Set<string>()
  return {
    get: (id = '') => answers.get(id),
    error: (id = '') => errors.get(id),
    async load(id = ''): Promise<void> {
      if (!id || requestedIds.has(id))
        return
      requestedIds.add(id)
      errors.delete(id)
      try {
        answers.set(id, await request(id))
      }
      catch (error) {
        requestedIds.delete(id)
        errors.set(id, error)
      }
    },
  }
}
