import type { Directive } from 'vue'

const PRESS_MS = 500
/** A finger never rests quite still. */
const STILL_PX = 10

/** Runs once a finger has rested on the element for a while. */
export const vLongPress: Directive<HTMLElement, () => void> = {
  mounted(element, { value: run }) {
    let timer: ReturnType<typeof setTimeout>
    let from = { x: 0, y: 0 }
    const end = () => clearTimeout(timer)
    element.addEventListener('pointerdown', ({ x, y }) => {
      from = { x, y }
      timer = setTimeout(run, PRESS_MS)
    })
    element.addEventListener('pointermove', ({ x, y }) => Math.hypot(x - from.x, y - from.y) > STILL_PX && end())
    for (const event of ['pointerup', 'pointercancel', 'pointerleave'])
      element.addEventListener(event, end)
    // The phone's own menu would end the press.
    element.addEventListener('contextmenu', event => event.preventDefault())
  },
}
