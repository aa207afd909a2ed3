import { computed } from 'vue'
import { getCardConfig } from '@/api/customer'
import { useLatest } from '@/components/list/useLatest'

/** What the cells can show, and the codes of what they do show. */
export function useCardConfig() {
  const { data, load } = useLatest(getCardConfig, { keep: 'cardConfig' })
  const all = computed(() => data.value?.cards ?? [])
  const codes = computed(() => all.value.filter(({ show }) => show).map(({ cardValue }) => cardValue))
  return { all, codes, load }
}
