import type { MaybeRefOrGetter } from 'vue'
import { onBeforeUnmount, onMounted, toValue, watch } from 'vue'

/** Text fields get no focus back: it would bring the keyboard up again. Nor does a page that is covered by now. */
const NEVER_RESTORED = 'input, textarea, [contenteditable], [inert] *'
export function restoreFocus(element?: Element | null): void {
  if (element instanceof HTMLElement && !element.matches(NEVER_RESTORED))
    element.focus({ preventScroll: true })
}

/** For the Tab key in a popup: from its last part it goes to the first, not to what lies below. */
export function trapFocus(event: KeyboardEvent): void {
  const popup = event.currentTarget as HTMLElement
  const parts = [...popup.querySelectorAll<HTMLElement>('button:enabled, input:enabled, textarea:enabled, [tabindex="0"]')]
  const now = document.activeElement
  if (event.shiftKey ? now !== popup && now !== parts[0] : now !== parts.at(-1))
    return
  event.preventDefault()
  parts.at(event.shiftKey ? -1 : 0)?.focus()
}

/** A popup takes the focus while it is open, and gives it back. */
export function usePopupFocus(visible: MaybeRefOrGetter<boolean>, popup: () => HTMLElement | null | undefined): void {
  let previousFocus: Element | null = null
  /** The popup that took the focus. It is kept here because `popup()` no longer finds it while it slides out. */
  let opened: HTMLElement | null | undefined

  function takeFocus() {
    previousFocus = document.activeElement
    opened = popup()
    if (!opened?.contains(previousFocus))
      opened?.focus({ preventScroll: true })
  }
  function returnFocus() {
    const now = document.activeElement
    const hasGoneOn = now !== document.body && !opened?.contains(now)
    if (!hasGoneOn)
      restoreFocus(previousFocus)
    previousFocus = opened = null
  }

  watch(() => toValue(visible), open => open ? takeFocus() : returnFocus(), { flush: 'post' })
  onMounted(() => toValue(visible) && takeFocus())
  onBeforeUnmount(returnFocus)
}
