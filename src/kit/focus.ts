import type { MaybeRefOrGetter } from 'vue'
import { onBeforeUnmount, onMounted, toValue, watch } from 'vue'

/** Text fields get no focus back: it would bring the keyboard up again. Nor does a page that is covered by now. */
const KEPT = 'input, textarea, [contenteditable], [inert] *'

/** A popup takes the focus while it is open, and gives it back. */
export function useFocus(visible: MaybeRefOrGetter<boolean>, popup: () => HTMLElement | null | undefined): void {
  let former: Element | null = null

  function take() {
    former = document.activeElement
    if (!popup()?.contains(former))
      popup()?.focus({ preventScroll: true })
  }
  function giveBack() {
    if (former instanceof HTMLElement && !former.matches(KEPT))
      former.focus({ preventScroll: true })
    former = null
  }

  watch(() => toValue(visible), open => open ? take() : giveBack(), { flush: 'post' })
  onMounted(() => toValue(visible) && take())
  onBeforeUnmount(giveBack)
}
