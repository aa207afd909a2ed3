import { expect, it, vi } from 'vitest'
import { effectScope } from 'vue'
import { useSeconds } from './useSeconds'

it('also counts the time while the phone sleeps', () => {
  // While a phone sleeps, `performance.now` and all timers stand still.
  vi.useFakeTimers({ toFake: ['Date', 'setInterval'] })
  const { seconds, start } = effectScope().run(useSeconds)!
  start()
  vi.setSystemTime(Date.now() + 600000)
  vi.advanceTimersByTime(1000)
  expect(seconds.value).toBe(601)
})
