import { onAppShow } from './app'

/** Runs whenever a day may have begun: at midnight, and when the app is taken up again, for a sleeping phone's clocks stand still. */
export function onNewDay(begun: () => void): void {
  let timer: ReturnType<typeof setTimeout>
  function look() {
    begun()
    clearTimeout(timer)
    timer = setTimeout(look, new Date().setHours(24, 0, 0, 0) - Date.now())
  }
  onAppShow(look)
}
