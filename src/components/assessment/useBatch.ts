import type { Ref } from 'vue'
import { computed, ref } from 'vue'
import { useLatest } from '../list/useLatest'

interface Batch<Entry> {
  read: () => Promise<Entry[]>
  waits: (entry: Entry) => boolean
  /** What a submitted table has. */
  done: number
  open: (entry: Entry) => Promise<unknown>
}

/** Tables that a consultant was asked for together, one after another. */
export function useBatch<Entry extends { status: number }>({ read, waits, done, open }: Batch<Entry>) {
  const entries = ref([]) as Ref<Entry[]>
  const { data, error: failure, load } = useLatest(async () => await read() ?? [])
  const current = ref(0)

  function choose(at: number) {
    current.value = at
    return open(entries.value[at]!)
  }

  /** The first that waits; else the first of all. */
  const chooseNext = async () => entries.value.length ? choose(Math.max(0, entries.value.findIndex(waits))) : undefined

  return {
    entries,
    current,
    waits,
    choose,
    failure,
    isEmpty: computed(() => data.value?.length === 0),
    async load() {
      entries.value = await load() ?? []
      await chooseNext()
    },
    /** The table on show is submitted: the next one opens. How many are left. */
    finish(): number {
      entries.value[current.value]!.status = done
      chooseNext()
      return entries.value.filter(waits).length
    },
  }
}
