import type { OpenPage } from './page'

/** Each also sets the property that does not change. Otherwise, browsers would not move the page smoothly while the page below it is busy. */
const hiddenStyles = {
  fromRight: { transform: 'translateX(100%)', opacity: 1 },
  fromTop: { transform: 'translateY(-100%)', opacity: 1 },
  fade: { transform: 'none', opacity: 0 },
}
const shownStyle = { transform: 'none', opacity: 1 }

/** Moves a page onto the screen, or off the screen. Resolves when the movement has ended. */
export async function animatePage(page: OpenPage, direction: 'in' | 'out'): Promise<void> {
  const { kind, ms } = page.settings.enter ?? { kind: 'fromRight', ms: 300 }
  const still = matchMedia('(prefers-reduced-motion: reduce)').matches
  if (kind === 'none' || still || document.hidden || !page.frame)
    return
  const frames = [hiddenStyles[kind], shownStyle]
  const animation = page.frame.animate(direction === 'in' ? frames : frames.reverse(), {
    duration: ms,
    easing: 'cubic-bezier(0.32, 0.72, 0, 1)',
    fill: direction === 'out' ? 'forwards' : 'none',
  })
  await animation.finished.catch(() => {})
}

/** Resolves once the browser has drawn the changes. A hidden window draws nothing, so there it resolves at once. */
export function waitForPaint(): Promise<void> {
  return new Promise((resolve) => {
    if (document.hidden)
      return resolve()
    requestAnimationFrame(() => {
      const { port1, port2 } = new MessageChannel()
      port1.onmessage = () => resolve()
      port2.postMessage(null)
    })
  })
}

/** Resolves once the browser has drawn the changes and is idle. It waits only a moment for the browser to be idle. */
export async function waitForIdle(): Promise<void> {
  await waitForPaint()
  if (!document.hidden && 'requestIdleCallback' in globalThis)
    await new Promise(resolve => requestIdleCallback(resolve, { timeout: 200 }))
}
