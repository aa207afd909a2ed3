import { DAY, HOUR, MINUTE, toTime } from '@/utils/date'

/** No reception takes longer than this. */
const MAX_DURATION = 4.5 * HOUR

interface Bounds { min: number, max: number }

/** The possible end times of a reception: a minute after its start at the earliest, and never later than now. The dialog proposes the latest. */
export function endBounds(startVisitTime: string, now = Date.now()): Bounds {
  const min = toTime(startVisitTime) + MINUTE
  return { min: Math.min(min, now), max: Math.min(min + MAX_DURATION, now) }
}

/** The possible start times of a reception: after the consultant's last reception, or within the last 24 hours if there is none. */
export function startBounds(lastVisitTime = '', now = Date.now()): Bounds {
  return { min: lastVisitTime ? Math.min(toTime(lastVisitTime) + MINUTE, now) : now - DAY, max: now }
}
