import type { Ref } from 'vue'
import { onBeforeUnmount, onMounted, watch } from 'vue'

/** A popup takes the focus while it is open, and gives it back. A text field gets none back: it would bring the keyboard up again. */
export function useFocus(visible: Ref<boolean>, popup: () => HTMLElement | undefined): void {
  let former: Element | null = null

  function take() {
    former = document.activeElement
    if (!popup()?.contains(former))
      popup()?.focus({ preventScroll: true })
  }
  function giveBack() {
    if (former instanceof HTMLElement && !former.matches('input, textarea, [contenteditable]'))
      former.focus({ preventScroll: true })
    former = null
  }

  watch(visible, open => open ? take() : giveBack(), { flush: 'post' })
  onMounted(() => visible.value && take())
  onBeforeUnmount(giveBack)
}
