import { toTime } from '@/utils/date'

/** The time at which every test begins, so that no test depends on the real time. A year, a month and a week have just ended. */
const start = toTime('2027-01-04 15:00')

/** How far the tests' time is ahead of the real time. */
export const clockOffsetMs = start - Date.now()

/** Runs in Node, and as a copy in the browser: so it can't use anything else in this file. */
export function shiftClock(by: number): void {
  const { now } = Date
  Date.now = () => now() + by
  globalThis.Date = new Proxy(Date, {
    construct: (target, args, self) => Reflect.construct(target, args.length ? args : [Date.now()], self),
  })
}
