import { expect, it, vi } from 'vitest'
import { secondTapSpot, watchTaps } from './taps'

it.each([
  ['ignores a second tap', 'trembles', 2, { x: 100, y: 100 }],
  ['does not stop the user', 'scrolls', 30, undefined],
])('%s if something else comes under the finger while it %s', (_, __, by, covered) => {
  const tell: Record<string, (event: object) => void> = {}
  const addEventListener = (type: string, listener: typeof tell[string]) => void (tell[type] = listener)
  let control = 'tapped'
  let showFrame = () => {}
  vi.stubGlobal('Element', class {})
  vi.stubGlobal('window', { addEventListener })
  vi.stubGlobal('document', { addEventListener, elementFromPoint: () => ({ closest: () => control }) })
  vi.stubGlobal('requestAnimationFrame', (next: typeof showFrame) => showFrame = next)
  watchTaps()
  // The finger may have been on the screen before the app started.
  tell.touchmove!({ touches: [{ clientX: 100, clientY: 100 }] })

  secondTapSpot.value = undefined
  tell.pointerdown!({ clientX: 100, clientY: 100 })
  tell.click!({ timeStamp: performance.now(), isTrusted: true })
  tell.pointerdown!({ clientX: 100, clientY: 100 })
  tell.touchmove!({ touches: [{ clientX: 100, clientY: 100 + by }] })
  control = 'next'
  showFrame()
  expect(secondTapSpot.value).toEqual(covered)
})
