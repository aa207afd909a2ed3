import type { Directive } from 'vue'
import { vibrate } from '@/kit/device'

const HOLD_MS = 500
/** A finger that rests trembles this much. */
const TREMBLE = 10

/** Whoever scrolled a moment ago means to go on. */
const REST_MS = 1000

let scrolled = 0
document.addEventListener('scroll', () => scrolled = Date.now(), { capture: true, passive: true })

type Handler = (() => void) | undefined
const handlers = new WeakMap<HTMLElement, Handler>()

/** `v-long-press="open"`: a finger rests here; `.rested`: and nothing has scrolled lately. The tap that would follow is dropped. */
export const vLongPress: Directive<HTMLElement, Handler, 'rested'> = {
  mounted(element, { value, modifiers }) {
    handlers.set(element, value)
    let start = { x: 0, y: 0 }
    let timer: ReturnType<typeof setTimeout>
    let held = false

    function hold() {
      held = true
      vibrate('short')
      handlers.get(element)?.()
    }
    element.addEventListener('pointerdown', ({ clientX: x, clientY: y }) => {
      held = false
      start = { x, y }
      clearTimeout(timer)
      if (handlers.get(element) && !(modifiers.rested && Date.now() - scrolled < REST_MS))
        timer = setTimeout(hold, HOLD_MS)
    })
    element.addEventListener('pointermove', ({ clientX, clientY }) => Math.hypot(clientX - start.x, clientY - start.y) > TREMBLE && clearTimeout(timer))
    for (const end of ['pointerup', 'pointercancel', 'pointerleave'])
      element.addEventListener(end, () => clearTimeout(timer))
    element.addEventListener('click', event => held && event.stopImmediatePropagation(), true)
    element.addEventListener('contextmenu', event => event.preventDefault())
  },
  updated: (element, { value }) => void handlers.set(element, value),
}
