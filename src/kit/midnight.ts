import { onAppShow } from './app'

const DAY = 86400000

/** Calls `refreshToday`, which gives the time at which today began, whenever a new day may have come: at midnight, and when the user returns to the app, because timers stand still while a phone sleeps. */
export function onNewDay(refreshToday: () => number): void {
  let timer: ReturnType<typeof setTimeout>
  function checkDay() {
    clearTimeout(timer)
    timer = setTimeout(checkDay, refreshToday() + DAY - Date.now())
  }
  onAppShow(checkDay)
}
