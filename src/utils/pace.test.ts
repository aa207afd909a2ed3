import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { debounce, throttle } from './pace'

beforeEach(() => void vi.useFakeTimers({ now: 1e12 }))
afterEach(() => void vi.useRealTimers())

function runsOf(pace: (fn: (name: string) => void) => (name: string) => void) {
  const runs: string[] = []
  const start = Date.now()
  const paced = pace(name => runs.push(`${name}@${Date.now() - start}`))
  for (const at of [0, 100, 500]) {
    vi.advanceTimersByTime(start + at - Date.now())
    paced(`call${at}`)
  }
  vi.advanceTimersByTime(5000)
  return runs
}

it('throttles a burst to its first and its last call', () => {
  expect(runsOf(fn => throttle(fn, 1000))).toEqual(['call0@0', 'call500@1000'])
  expect(runsOf(fn => throttle(fn, 1000, { trailing: false }))).toEqual(['call0@0'])
})

it('debounces to the last call of a burst, or to the first', () => {
  expect(runsOf(fn => debounce(fn, 1000)).map(run => run.split('@')[0])).toEqual(['call500'])
  expect(runsOf(fn => debounce(fn, 1000, true))).toEqual(['call0@0'])
})
