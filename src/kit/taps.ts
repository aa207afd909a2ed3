import type { Ref } from 'vue'
import { onBeforeUnmount, onMounted, shallowRef, watch } from 'vue'

/** A second tap of the same finger comes within this time. */
const SECOND_TAP_MS = 350

let lastTap: { x: number, y: number } | undefined

/** Lets the Enter key open a row that has the focus. A row is no button, so browsers do not do this by themselves. */
function pressFocused({ key, target }: KeyboardEvent): void {
  if (key === 'Enter' && target instanceof HTMLElement && target.tabIndex === 0 && !target.matches('button, a, input, textarea, select, summary, [contenteditable]'))
    target.click()
}

export function watchTaps(): void {
  window.addEventListener('pointerdown', ({ clientX: x, clientY: y }) => lastTap = { x, y }, { capture: true, passive: true })
  window.addEventListener('keydown', pressFocused)
  // Otherwise, browsers would let the user drag pictures and links out of the page. On Android, this would cancel a long press, and Android 8 would ignore all touches until it is restarted.
  window.addEventListener('dragstart', event => event.preventDefault())
}

/** While this is above 0, the app ignores all taps. */
export const tapBlockCount = shallowRef(0)
/** While this is set, the app ignores taps around this place. */
export const secondTapSpot = shallowRef<typeof lastTap>()
/** For listeners on the whole document: whether this tap hit the cover around `secondTapSpot`, so that it must be ignored. */
export const isSecondTap = (target: EventTarget | null) => target instanceof Element && target.matches('.second-tap')

export async function blockTaps(until: Promise<unknown>): Promise<void> {
  tapBlockCount.value++
  await until.catch(() => {})
  tapBlockCount.value--
}

let timer: ReturnType<typeof setTimeout>

/** Call this when the screen changes. For a moment, a second tap at the place of the last one is ignored: the user meant it for what was there before. */
export function ignoreSecondTap(): void {
  clearTimeout(timer)
  secondTapSpot.value = lastTap
  timer = setTimeout(() => secondTapSpot.value = undefined, SECOND_TAP_MS)
}

/** When a popup opens or closes, ignores the second half of a double tap: this tap must press neither the popup nor the page below. */
export function useSecondTapGuard(open: Ref<boolean>): void {
  const ignoreIfOpen = () => open.value && ignoreSecondTap()
  watch(open, ignoreSecondTap)
  onMounted(ignoreIfOpen)
  onBeforeUnmount(ignoreIfOpen)
}
