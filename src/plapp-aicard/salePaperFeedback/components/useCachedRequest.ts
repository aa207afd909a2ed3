import { reactive } from 'vue'

/** Sends the request for each id only once, and again after a failure. The answers are kept by id. */
export function useCachedRequest<Answer>(request: (id: string) => Promise<Answer>) {
  const answers = reactive(new Map<string, Answer>()) as Map<string, Answer>
  const errors = reactive(new Map<string, unknown>())
  const asked = new Set<string>()
  return {
    get: (id = '') => answers.get(id),
    error: (id = '') => errors.get(id),
    async load(id = ''): Promise<void> {
      if (!id || asked.has(id))
        return
      asked.add(id)
      errors.delete(id)
      try {
        answers.set(id, await request(id))
      }
      catch (error) {
        asked.delete(id)
        errors.set(id, error)
      }
    },
  }
}
