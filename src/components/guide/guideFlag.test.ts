import { expect, it } from 'vitest'
import { toTime } from '@/utils/date'
import { getSeenFlag, isGuideDue } from './guideFlag'

const day = 86400000
const now = new Date(toTime('2026-05-16 10:00'))
const later = (ms: number) => new Date(now.getTime() + ms)

it('shows a guide only once', () => {
  const once = { validityTime: 0 }
  expect(isGuideDue(undefined, once)).toBe(true)
  expect(isGuideDue(getSeenFlag(undefined, once), once)).toBe(false)
})

it('shows a guide again after its validity time, separately in each project', () => {
  const [here, there] = ['501', '502'].map(project => ({ validityTime: day, project }))
  const seen = getSeenFlag(false, here!, now.getTime())
  expect(isGuideDue(seen, here!, later(day - 1000))).toBe(false)
  expect(isGuideDue(seen, here!, later(day + 1000))).toBe(true)
  expect(isGuideDue(seen, there!, now)).toBe(true)

  const both = getSeenFlag(seen, there!, now.getTime())
  expect([here, there].map(terms => isGuideDue(both, terms!, now))).toEqual([false, false])
})
