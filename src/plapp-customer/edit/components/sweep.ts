import type { Ref } from 'vue'
import { vibrate } from '@/kit/device'

const HOLD_MS = 500
const MOVE_TOLERANCE = 10

/** Returns the chosen rows after the finger has passed `steps` rows from `start`. If the row `start` was chosen, the passed rows are deselected; otherwise they are chosen. */
export function toggleSweptRows(before: number[], start: number, steps: number, count: number): number[] {
  const passed = Array.from({ length: Math.abs(steps) }, (_, at) => start + at * Math.sign(steps)).filter(row => row >= 0 && row < count)
  const others = before.filter(row => !passed.includes(row))
  return before.includes(start) ? others : [...before, ...passed.filter(row => !before.includes(row))]
}

/** Listeners for a list of rows, each with `data-row`: a finger that rests on a row and then moves changes all rows that it passes. */
export function useSweep(chosen: Ref<number[]>, rowHeight: number, count: () => number) {
  let start: { row: number, y: number, before: number[] } | undefined
  let timer: ReturnType<typeof setTimeout>
  let sweeping = false

  function end() {
    clearTimeout(timer)
    sweeping = false
  }

  return {
    touchstart({ touches: [finger], target }: TouchEvent) {
      const row = Number((target as HTMLElement).closest<HTMLElement>('[data-row]')?.dataset.row ?? -1)
      start = { row, y: finger!.clientY, before: chosen.value }
      clearTimeout(timer)
      if (row >= 0) {
        timer = setTimeout(() => {
          sweeping = true
          vibrate('short')
        }, HOLD_MS)
      }
    },
    touchmove(event: TouchEvent) {
      const distance = event.touches[0]!.clientY - start!.y
      if (!sweeping && Math.abs(distance) > MOVE_TOLERANCE)
        clearTimeout(timer)
      if (!sweeping)
        return
      event.preventDefault()
      chosen.value = toggleSweptRows(start!.before, start!.row, Math.trunc(distance / rowHeight), count())
    },
    touchend: end,
    touchcancel: end,
  }
}
