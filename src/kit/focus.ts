import type { MaybeRefOrGetter } from 'vue'
import { onBeforeUnmount, onMounted, toValue, watch } from 'vue'

/** Elements that do not get the focus back: text fields, because the keyboard would open again, and everything on a covered page. */
const NEVER_RESTORED = 'input, textarea, [contenteditable], [inert] *'
export function restoreFocus(element?: Element | null): void {
  if (element instanceof HTMLElement && !element.matches(NEVER_RESTORED))
    element.focus({ preventScroll: true })
}

/** For the Tab key in a popup: after the last element, the focus moves to the first one, not to the page below. */
export function trapFocus(event: KeyboardEvent): void {
  const popup = event.currentTarget as HTMLElement
  const parts = [...popup.querySelectorAll<HTMLElement>('button:enabled, input:enabled, textarea:enabled, [tabindex="0"]')]
  const now = document.activeElement
  if (event.shiftKey ? now !== popup && now !== parts[0] : now !== parts.at(-1))
    return
  event.preventDefault()
  parts.at(event.shiftKey ? -1 : 0)?.focus()
}

/** Moves the focus into a popup when it opens, and back when it closes. */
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
