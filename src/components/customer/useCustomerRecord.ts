import type { CustomerIds, CustomerRecord } from '@/api/customerDetail'
import { computed } from 'vue'
import { useLatest } from '@/components/list/useLatest'
import { on } from '@/kit/events'
import { withLoading } from '@/kit/feedback'
import { customerEvents } from '@/utils/eventNames'

function idsOf(mappings: CustomerRecord['mappingList'] | null = []): CustomerIds {
  const idIn = (system: string) => mappings?.find(({ trace }) => trace === system)?.bid
  return { dizev: idIn('dizev'), voice: idIn('zevovoz'), third: idIn('third') }
}

/** A customer of the book, and their ids in the other systems. */
export function useCustomerRecord(read: () => Promise<CustomerRecord | null>) {
  const { data: record, error, load } = useLatest(async () => {
    const answer = await withLoading(read(), { mask: true })
    if (!answer)
      throw { msg: '加载失败' }
    return answer
  })

  /** Reads the reminders again: the user may have dealt with one on another page, or submitted a table that arrived only after they came back. */
  async function refreshTodos() {
    const fresh = await read().catch(() => undefined)
    if (record.value && fresh)
      record.value = { ...record.value, todoList: fresh.todoList, todoCount: fresh.todoCount }
  }
  on('memoDone', refreshTodos)
  on(customerEvents.UpdateCustomerList, refreshTodos)

  return {
    ids: computed(() => idsOf(record.value?.mappingList)),
    record,
    /** Why the customer could not be loaded. */
    error,
    reload: load,
  }
}
