import { onAppShow } from './app'

const DAY = 86400000

/** Asks when today began, whenever that may have changed: at midnight, and when the app is taken up again, for a sleeping phone's clocks stand still. */
export function onNewDay(begun: () => number): void {
  let timer: ReturnType<typeof setTimeout>
  function look() {
    clearTimeout(timer)
    timer = setTimeout(look, begun() + DAY - Date.now())
  }
  onAppShow(look)
}
