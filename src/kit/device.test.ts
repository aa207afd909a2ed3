import { expect, it, vi } from 'vitest'
import { keepScreenOn } from './device'

it('lets the phone lock itself after ten minutes, because the user may have gone away', async () => {
  vi.useFakeTimers()
  const release = vi.fn()
  vi.stubGlobal('navigator', { wakeLock: { request: async () => ({ release }) } })
  keepScreenOn()
  await vi.advanceTimersByTimeAsync(9 * 60000)
  expect(release).not.toHaveBeenCalled()
  await vi.advanceTimersByTimeAsync(60000)
  expect(release).toHaveBeenCalled()
})
