import type { Ref } from 'vue'
import { computed, onBeforeUnmount, shallowRef, watch } from 'vue'

/** The open popups, in the order in which they were opened. */
const openPopups = shallowRef<Ref<boolean>[]>([])

export const isAnyPopupOpen = computed(() => openPopups.value.length > 0)

/** Whether this popup is the newest of all open popups. */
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
