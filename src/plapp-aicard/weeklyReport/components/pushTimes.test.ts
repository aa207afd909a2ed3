import { describe, expect, it } from 'vitest'
import { toTime } from '@/utils/date'
import { pushDays, pushTime } from './pushTimes'

const at = (hour: number, minute: number) => new Date(toTime(`2026-05-18 ${hour}:${minute}:30`))
const ends = (list: string[]) => [list[0], list.at(-1)]

describe('time to send a report', () => {
  it.each([
    ['the current minute', at(14, 30), '今天', ['14', '23'], ['31', '59']],
    ['the last minute of an hour', at(14, 59), '今天', ['15', '23'], ['00', '59']],
    ['the last minute of the day', at(23, 59), '明天', ['00', '23'], ['00', '59']],
  ])('first offers the minute after %s', (_, now, name, hours, minutes) => {
    const [first] = pushDays(now)
    expect([first!.name, ends(first!.hours), ends(first!.minutes)]).toEqual([name, hours, minutes])
  })

  it('sends at once if the chosen time has passed', () => {
    expect(pushTime('今天', '14', '31', at(14, 32))).toEqual({ pushTime: '14:31:00', pushDay: 1, hasImmediatelyPush: true })
    expect(pushTime('今天', '14', '33', at(14, 32)).hasImmediatelyPush).toBe(false)
    expect(pushTime('明天', '00', '05', at(14, 32))).toEqual({ pushTime: '00:05:00', pushDay: 2, hasImmediatelyPush: false })
  })
})
