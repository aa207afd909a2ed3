import { onAppShow } from './app'

const DAY = 86400000

/** Calls `begun`, which gives the time at which today began, whenever a new day may have come: at midnight, and when the user returns to the app, because timers stand still while a phone sleeps. */
export function onNewDay(begun: () => number): void {
  let timer: ReturnType<typeof setTimeout>
  function look() {
    clearTimeout(timer)
    timer = setTimeout(look, begun() + DAY - Date.now())
  }
  onAppShow(look)
}
