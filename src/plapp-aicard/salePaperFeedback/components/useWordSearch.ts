import type { Sentence } from '@/api/audio'
import { computed, reactive, ref } from 'vue'

/** Steps through the lines of a transcript that contain a word. */
export function useWordSearch(lines: () => Sentence[], show: (line: number) => void) {
  const keyword = ref('')
  const matches = computed(() => keyword.value ? lines().flatMap(({ text = '' }, at) => text.includes(keyword.value) ? [at] : []) : [])
  /** The index in `matches`. */
  const at = ref(0)

  function go(to: number): void {
    const line = matches.value[to]
    if (line === undefined)
      return
    at.value = to
    show(line)
  }

  return reactive({
    keyword,
    at,
    count: computed(() => matches.value.length),
    line: computed(() => matches.value[at.value]),
    go,
    search: (word: string) => {
      if (!word)
        return
      keyword.value = word
      go(0)
    },
    clear: () => {
      keyword.value = ''
      at.value = 0
    },
  })
}
