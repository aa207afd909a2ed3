import type { Ref } from 'vue'
import { computed, ref } from 'vue'
import { useLatest } from '../list/useLatest'

interface Batch<Entry> {
  read: () => Promise<Entry[]>
  waits: (entry: Entry) => boolean
  /** The `status` of a submitted table. */
  done: number
  open: (entry: Entry) => Promise<unknown>
}

/** Several assessment tables that a consultant was asked to fill in. They open one after another. */
export function useBatch<Entry extends { status: number }>({ read, waits, done, open }: Batch<Entry>) {
  const entries = ref([]) as Ref<Entry[]>
  const { data, error: failure, load } = useLatest(async () => await read() ?? [])
  const current = ref(0)

  function choose(at: number) {
    current.value = at
    return open(entries.value[at]!)
  }

  /** Opens the first table that is still to be done. If there is none, opens the first table. */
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
    /** Call it when the open table was submitted. Opens the next one, and returns the number of tables that are left. */
    finish(): number {
      entries.value[current.value]!.status = done
      chooseNext()
      return entries.value.filter(waits).length
    },
  }
}
