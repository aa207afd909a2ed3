import { onBackButton } from '../app'
import { platform } from '../native'
import { drawnPages, pressBack } from './stack'

/** How near the left edge a swipe must begin, and how long it must be. */
const EDGE = 24
const MIN_SWIPE = 80

/** What phones have in place of a browser's back button: the key or gesture of Android, and the swipe from the edge of an iPhone. */
export function watchBackGestures(): void {
  onBackButton(pressBack)
  if (platform === 'ios')
    watchEdge()
}

function allowsSwipe(): boolean {
  const { swipeBack, exitsOnBack } = drawnPages.find(({ shown }) => shown)?.settings ?? {}
  return swipeBack !== false && !exitsOnBack
}

function watchEdge(): void {
  let from: Touch | undefined
  window.addEventListener('touchstart', ({ touches }) => {
    from = touches.length === 1 && touches[0]!.clientX <= EDGE ? touches[0] : undefined
  }, { passive: true })
  window.addEventListener('touchend', ({ changedTouches: [to] }) => {
    if (!from || !to)
      return
    const [x, y] = [to.clientX - from.clientX, to.clientY - from.clientY]
    from = undefined
    if (x > MIN_SWIPE && Math.abs(y) < x / 2 && allowsSwipe())
      pressBack()
  }, { passive: true })
  window.addEventListener('touchcancel', () => from = undefined, { passive: true })
}
