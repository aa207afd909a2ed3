import { computed, onScopeDispose, ref } from 'vue'
import { duration } from '@/utils/duration'
import { card } from './card'

/** How long the reception has been running, as "00:12:05"; no text while its start is not known. */
export function useVisitDuration() {
  const now = ref(Date.now())
  const clock = setInterval(() => now.value = Date.now(), 1000)
  onScopeDispose(() => clearInterval(clock))
  return computed(() => card.reception.since ? duration(now.value - card.reception.since, 'clock') : '')
}
