import type { Ref } from 'vue'
import { computed, onBeforeUnmount, shallowRef, watch } from 'vue'

/** What is open, the latest last. */
const openPopups = shallowRef<Ref<boolean>[]>([])

export const isAnyPopupOpen = computed(() => openPopups.value.length > 0)

/** Whether this one was opened last of all that are still open. */
export function useTopmost(open: Ref<boolean>) {
  const removeThis = () => void (openPopups.value = openPopups.value.filter(other => other !== open))
  watch(open, (now) => {
    removeThis()
    if (now)
      openPopups.value = [...openPopups.value, open]
  }, { immediate: true })
  onBeforeUnmount(removeThis)
  return computed(() => openPopups.value.at(-1) === open)
}
