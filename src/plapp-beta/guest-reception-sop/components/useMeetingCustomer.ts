import type { TavoId, ZeVovozId } from '@/api/customerDetail'
import { computed } from 'vue'
import { cusVisitInfo } from '@/api/customerDetail'
import { useLatest } from '@/components/list/useLatest'

/** The customer whom a meeting is about, and the id by which their recordings are known. */
export function useMeetingCustomer(tavoId?: TavoId) {
  const { data: customer, error, load } = useLatest(cusVisitInfo)
  const read = async () => void (tavoId && await load({ tavoId }))
  read()
  const zeVovozId = computed<ZeVovozId | undefined>(() => customer.value?.mappingList?.find(({ trace }) => trace === 'zevovoz')?.bid)
  return { customer, error, zeVovozId, read }
}
