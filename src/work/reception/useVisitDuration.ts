import { computed, onScopeDispose, ref } from 'vue'
import { formatDuration } from '@/utils/duration'
import { badgeState } from './badgeState'

/** How long the reception has been running, as "00:12:05"; empty while its start is unknown. */
export function useVisitDuration() {
  const now = ref(Date.now())
  const clock = setInterval(() => now.value = Date.now(), 1000)
  onScopeDispose(() => clearInterval(clock))
  return computed(() => badgeState.reception.since ? formatDuration(now.value - badgeState.reception.since, 'clock') : '')
}
