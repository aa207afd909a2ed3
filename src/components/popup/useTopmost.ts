import type { Ref } from 'vue'
import { computed, onBeforeUnmount, shallowRef, watch } from 'vue'

/** What is open, the latest last. */
const opened = shallowRef<Ref<boolean>[]>([])

export const isAnyOpen = computed(() => opened.value.length > 0)

/** Whether this one was opened last of all that are still open. */
export function useTopmost(open: Ref<boolean>) {
  const leave = () => void (opened.value = opened.value.filter(other => other !== open))
  watch(open, (now) => {
    leave()
    if (now)
      opened.value = [...opened.value, open]
  }, { immediate: true })
  onBeforeUnmount(leave)
  return computed(() => opened.value.at(-1) === open)
}
