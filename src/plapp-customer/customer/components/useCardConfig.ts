import { computed } from 'vue'
import { getCardConfig } from '@/api/customer'
import { useLatest } from '@/components/list/useLatest'

/** The fields that customers in the lists can show, and the codes of those that they do show. */
export function useCardConfig() {
  const { data, error, load } = useLatest(getCardConfig, { cacheKey: 'cardConfig' })
  const all = computed(() => data.value?.cards ?? [])
  /** Undefined until the server has answered: an empty list would hide all fields. */
  const codes = computed(() => data.value && all.value.filter(({ show }) => show).map(({ cardValue }) => cardValue))
  return { all, codes, loadError: computed(() => data.value ? undefined : error.value), load }
}
