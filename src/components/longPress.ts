import type { Directive } from 'vue'
import { vibrate } from '@/kit/device'
import { ignoreSecondTap } from '@/kit/taps'
import { scrolledLately } from './scrolledLately'

const HOLD_MS = 500
/** A finger may move this far, in px, and still counts as resting. */
const MOVE_TOLERANCE = 10

type Handler = (() => void) | undefined
const handlers = new WeakMap<HTMLElement, Handler>()

/** `v-long-press="open"` calls `open` when a finger rests on the element, unless the area was scrolled a moment ago. The tap that ends the press is ignored. */
export const vLongPress: Directive<HTMLElement, Handler> = {
  mounted(element, { value }) {
    handlers.set(element, value)
    let start = { x: 0, y: 0 }
    let timer: ReturnType<typeof setTimeout>
    let isLongPress = false

    function onLongPress() {
      isLongPress = true
      vibrate('short')
      handlers.get(element)?.()
    }
    element.addEventListener('pointerdown', ({ clientX: x, clientY: y }) => {
      isLongPress = false
      start = { x, y }
      clearTimeout(timer)
      if (handlers.get(element) && !scrolledLately(element))
        timer = setTimeout(onLongPress, HOLD_MS)
    })
    element.addEventListener('pointermove', ({ clientX, clientY }) => Math.hypot(clientX - start.x, clientY - start.y) > MOVE_TOLERANCE && clearTimeout(timer))
    for (const end of ['pointerup', 'pointercancel', 'pointerleave'])
      element.addEventListener(end, () => clearTimeout(timer))
    // Something may have opened under the finger: the end of the press must not be a tap on it.
    element.addEventListener('pointerup', () => isLongPress && ignoreSecondTap())
    element.addEventListener('click', event => isLongPress && event.stopImmediatePropagation(), true)
    element.addEventListener('contextmenu', event => event.preventDefault())
  },
  updated: (element, { value }) => void handlers.set(element, value),
}
