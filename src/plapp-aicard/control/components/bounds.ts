import { DAY, HOUR, MINUTE, toTime } from '@/utils/date'

/** No reception takes longer than this. */
const MAX_DURATION = 4.5 * HOUR

interface Bounds { min: number, max: number }

/** When a reception may have ended: a minute after its start at the earliest, and never later than now. The latest is proposed. */
export function endBounds(startVisitTime: string, now = Date.now()): Bounds {
  const min = toTime(startVisitTime) + MINUTE
  return { min: Math.min(min, now), max: Math.min(min + MAX_DURATION, now) }
}

/** When a reception may have begun: after the consultant's last one, or else within the last 24 hours. */
export function startBounds(lastVisitTime = '', now = Date.now()): Bounds {
  return { min: lastVisitTime ? Math.min(toTime(lastVisitTime) + MINUTE, now) : now - DAY, max: now }
}
