import type { TavoId } from '@/api/customerDetail'
import type { Envelope } from '@/api/endpoint'
import { computed } from 'vue'
import { cusVisitInfo } from '@/api/customerDetail'
import { useLatest } from '@/components/list/useLatest'
import { useCustomerIds } from '@/components/people/useCustomerIds'
import { on } from '@/kit/events'
import { withLoading } from '@/kit/feedback'

/** A customer of the book, and their ids in the other systems. */
export function useRecord(tavoId: TavoId, token?: string) {
  const { ids, read } = useCustomerIds()
  const { data: record, error, load } = useLatest(() => withLoading(cusVisitInfo({ tavoId, token }), { mask: true }))

  /** The user may have settled a reminder; nothing else of the record has changed. */
  on('memoDone', async () => {
    const fresh = await cusVisitInfo({ tavoId, token }).catch(() => undefined)
    if (record.value && fresh)
      record.value = { ...record.value, todoList: fresh.todoList, todoCount: fresh.todoCount }
  })

  return {
    ids,
    record,
    /** Why there is nothing to see. */
    refusal: computed(() => error.value ? (error.value as Partial<Envelope>).msg || '暂无权限' : ''),
    async reload() {
      const fresh = await load()
      read(fresh?.mappingList)
      return fresh
    },
  }
}
