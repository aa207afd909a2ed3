import { scrolledLately } from './scrolledLately'

const DISTANCE = 50

/** Listeners for an area that the user can swipe. `step` is called with 1 for a swipe to the left, and with -1 for a swipe to the right. Ignores swipes with two fingers, and swipes during or right after scrolling. */
export function useSwipe(step: (by: 1 | -1) => void) {
  let start = { x: 0, y: 0, rested: true }
  return {
    touchstart({ touches: [finger, other], currentTarget }: TouchEvent) {
      start = { x: finger!.clientX, y: finger!.clientY, rested: !other && !scrolledLately(currentTarget as Element) }
    },
    touchend({ changedTouches: [finger] }: TouchEvent) {
      const [x, y] = [finger!.clientX - start.x, finger!.clientY - start.y]
      if (start.rested && Math.abs(x) > DISTANCE && Math.abs(x) > Math.abs(y))
        step(x < 0 ? 1 : -1)
    },
  }
}
