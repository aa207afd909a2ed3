import { computed } from 'vue'
import { getCardConfig } from '@/api/customer'
import { useLatest } from '@/components/list/useLatest'

/** The codes of what the cells show. */
export function useCardConfig() {
  const { data, load } = useLatest(getCardConfig)
  const codes = computed(() => (data.value?.cards ?? []).filter(({ show }) => show).map(({ cardValue }) => cardValue))
  return { codes, load }
}
