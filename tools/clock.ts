import { toTime } from '@/utils/date'

/** When every test begins, so that none depends on the hour at which it runs. A year, a month and a week have just ended. */
const start = toTime('2027-01-04 15:00')

/** How far the clocks of the tests are ahead. */
export const clockOffsetMs = start - Date.now()

/** For the back end and, as a script of its own, for the browser. */
export function shiftClock(by: number): void {
  const { now } = Date
  Date.now = () => now() + by
  globalThis.Date = new Proxy(Date, {
    construct: (target, args, self) => Reflect.construct(target, args.length ? args : [Date.now()], self),
  })
}
