import type { Ref } from 'vue'
import { onBeforeUnmount, onMounted, shallowRef, watch } from 'vue'

/** A second tap of the same finger comes within this time. */
const SECOND_TAP_MS = 350
/** A finger that only taps may move this far, in px. iPhones and mice report such movements, too. */
const MAX_TAP_MOVE = 10

interface Spot { x: number, y: number }
let lastTap: Spot | undefined

const CONTROLS = 'button, a, input, textarea, select, summary, [contenteditable]'

/** Lets the Enter key open a row that has the focus. A row is no button, so browsers do not do this by themselves. */
function pressFocused({ key, target }: KeyboardEvent): void {
  if (key === 'Enter' && target instanceof HTMLElement && target.tabIndex === 0 && !target.matches(CONTROLS))
    target.click()
}

/** The button, field or row at this place. */
const controlAt = ({ x, y }: Spot) => document.elementFromPoint(x, y)?.closest(`${CONTROLS}, [tabindex='0']`)

/** What the last tap has pressed, for as long as a second tap may follow. */
let pressed: { spot: Spot, control: ReturnType<typeof controlAt>, time: number } | undefined

/** A second tap is meant for what the first one has pressed. If something else has come there, the place is covered. */
function checkSpot(): void {
  if (!pressed)
    return
  const { spot, control, time } = pressed
  // The user may have tapped elsewhere since. The cover of that tap stays.
  if (secondTapSpot.value !== lastTap && controlAt(spot) !== control)
    cover(spot)
  if (secondTapSpot.value === spot || performance.now() - time > SECOND_TAP_MS)
    pressed = undefined
}

function checkEachFrame(): void {
  checkSpot()
  if (pressed)
    requestAnimationFrame(checkEachFrame)
}

/** Clicks that the app makes by itself are no taps: they turn the wheels of a picker with the mouse. */
function watchSpot({ target, timeStamp: time, isTrusted }: MouseEvent): void {
  if (!lastTap || !isTrusted || isSecondTap(target))
    return
  if (!pressed)
    requestAnimationFrame(checkEachFrame)
  pressed = { spot: lastTap, control: controlAt(lastTap), time }
}

export function watchTaps(): void {
  window.addEventListener('pointerdown', ({ clientX: x, clientY: y }) => {
    // On a slow phone, the second tap may come before the next frame.
    checkSpot()
    lastTap = { x, y }
  }, { capture: true, passive: true })
  // Not on the window: the click at the end of a drag with the mouse is stopped there (`mouse.ts`).
  document.addEventListener('click', watchSpot, true)
  // What moves from now on is moved by the user, not by the last tap.
  window.addEventListener('wheel', () => pressed = undefined, { capture: true, passive: true })
  window.addEventListener('touchmove', ({ touches: [finger] }) => {
    if (lastTap && Math.hypot(finger!.clientX - lastTap.x, finger!.clientY - lastTap.y) > MAX_TAP_MOVE)
      pressed = undefined
  }, { capture: true, passive: true })
  window.addEventListener('keydown', pressFocused)
  // Otherwise, browsers would let the user drag pictures and links out of the page. On Android, this would cancel a long press, and Android 8 would ignore all touches until it is restarted.
  window.addEventListener('dragstart', event => event.preventDefault())
}

/** While this is above 0, the app ignores all taps. */
export const tapBlockCount = shallowRef(0)
/** While this is set, the app ignores taps around this place. */
export const secondTapSpot = shallowRef<Spot>()
/** For listeners on the whole document: whether this tap hit the cover around `secondTapSpot`, so that it must be ignored. */
export const isSecondTap = (target: EventTarget | null) => target instanceof Element && target.matches('.second-tap')

export async function blockTaps(until: Promise<unknown>): Promise<void> {
  tapBlockCount.value++
  await until.catch(() => {})
  tapBlockCount.value--
}

let timer: ReturnType<typeof setTimeout>

function cover(spot?: Spot): void {
  clearTimeout(timer)
  secondTapSpot.value = spot
  timer = setTimeout(() => secondTapSpot.value = undefined, SECOND_TAP_MS)
}

/** Ignores a second tap at the place of the last one. Call this where the screen may change later than `checkSpot` looks, or where the tapped button stays but now does something else. */
export const ignoreSecondTap = () => cover(lastTap)

/** When a popup opens or closes, ignores the second half of a double tap: this tap must press neither the popup nor the page below. */
export function useSecondTapGuard(open: Ref<boolean>): void {
  const ignoreIfOpen = () => open.value && ignoreSecondTap()
  watch(open, ignoreSecondTap)
  onMounted(ignoreIfOpen)
  onBeforeUnmount(ignoreIfOpen)
}
