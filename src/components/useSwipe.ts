const DISTANCE = 50

/** Listeners for an area on which a finger moves to the next thing (1) or the one before (-1). */
export function useSwipe(step: (by: 1 | -1) => void) {
  let start = { x: 0, y: 0 }
  return {
    touchstart({ touches: [finger] }: TouchEvent) {
      start = { x: finger!.clientX, y: finger!.clientY }
    },
    touchend({ changedTouches: [finger] }: TouchEvent) {
      const [x, y] = [finger!.clientX - start.x, finger!.clientY - start.y]
      if (Math.abs(x) > DISTANCE && Math.abs(x) > Math.abs(y))
        step(x < 0 ? 1 : -1)
    },
  }
}
