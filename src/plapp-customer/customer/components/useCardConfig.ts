import { computed } from 'vue'
import { getCardConfig } from '@/api/customer'
import { useLatest } from '@/components/list/useLatest'

/** What the cells can show, and the codes of what they do show. */
export function useCardConfig() {
  const { data, error, load } = useLatest(getCardConfig, { keep: 'cardConfig' })
  const all = computed(() => data.value?.cards ?? [])
  /** Nothing until it is known: that is not the same as showing nothing. */
  const codes = computed(() => data.value && all.value.filter(({ show }) => show).map(({ cardValue }) => cardValue))
  return { all, codes, unread: computed(() => data.value ? undefined : error.value), load }
}
