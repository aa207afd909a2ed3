import { reactive } from 'vue'

/** Answers by their id, each asked for once; a failed one is asked for again. */
export function useOnce<Answer>(request: (id: string) => Promise<Answer>) {
  const answers = reactive(new Map<string, Answer>()) as Map<string, Answer>
  const asked = new Set<string>()
  return {
    get: (id = '') => answers.get(id),
    async load(id = ''): Promise<void> {
      if (!id || asked.has(id))
        return
      asked.add(id)
      await request(id).then(answer => answers.set(id, answer), () => asked.delete(id))
    },
  }
}
