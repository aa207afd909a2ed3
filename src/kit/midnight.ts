import { onAppShow } from './app'

const DAY = 86400000

/** Calls `refreshToday` at midnight, and when the user returns to the app, because timers stop while a phone sleeps. `refreshToday` returns the time at which today began. */
export function onNewDay(refreshToday: () => number): void {
  let timer: ReturnType<typeof setTimeout>
  function checkDay() {
    clearTimeout(timer)
    timer = setTimeout(checkDay, refreshToday() + DAY - Date.now())
  }
  onAppShow(checkDay)
}
