import type { Ref } from 'vue'
import { onBeforeUnmount, onMounted, shallowRef, watch } from 'vue'

/** A second tap of the same finger comes within this time. */
const SECOND_TAP = 350

let finger: { x: number, y: number } | undefined

/** Lets the Enter key open a row that has the focus. A row is no button, so browsers do not do this by themselves. */
function pressFocused({ key, target }: KeyboardEvent): void {
  if (key === 'Enter' && target instanceof HTMLElement && target.tabIndex === 0 && !target.matches('button, a, input, textarea, select, summary, [contenteditable]'))
    target.click()
}

export function watchTaps(): void {
  window.addEventListener('pointerdown', ({ clientX: x, clientY: y }) => finger = { x, y }, { capture: true, passive: true })
  window.addEventListener('keydown', pressFocused)
  // Browsers would pull pictures and links out of the page. Androids give up a long press for that, and Android 8 takes no touch any more until it is restarted.
  window.addEventListener('dragstart', event => event.preventDefault())
}

/** Nothing takes taps while this holds. */
export const holding = shallowRef(0)
/** Nothing takes taps around this place. */
export const spot = shallowRef<typeof finger>()
/** For listeners on the whole document: whether this tap hit the cover around `spot`, so that it must be ignored. */
export const isDropped = (target: EventTarget | null) => target instanceof Element && target.matches('.second-tap')

export async function holdTaps(until: Promise<unknown>): Promise<void> {
  holding.value++
  await until.catch(() => {})
  holding.value--
}

let timer: ReturnType<typeof setTimeout>

/** After the screen has changed, ignores a second tap at the place of the last one for a moment: the user meant it for what stood there before. */
export function dropSecondTap(): void {
  clearTimeout(timer)
  spot.value = finger
  timer = setTimeout(() => spot.value = undefined, SECOND_TAP)
}

/** When a popup opens or closes, ignores the second half of a double tap: it must press neither the popup nor what lies beneath. */
export function dropSecondTaps(open: Ref<boolean>): void {
  const dropIfOpen = () => open.value && dropSecondTap()
  watch(open, dropSecondTap)
  onMounted(dropIfOpen)
  onBeforeUnmount(dropIfOpen)
}
