import { DAY } from '@/utils/date'
import { addDays, toDay } from '@/utils/day'
import { people } from '../account/people'
import { createRandom } from '../core/random'
import { studies } from '../scripts/essays'

/** How a person used the app on one day. */
export interface UsageDay {
  userId: string
  day: string
  minutes: number
  reviewedMinutes: number
  shares: number
  customerComments: number
  recordingComments: number
}

const { randomInt, randomBool } = createRandom(20260519)

const hasStudied = (id: string, day: string) => studies.some(({ userId, createTime }) => userId === id && toDay(createTime) === day)

const lastThreeMonths = Array.from({ length: 90 }, (_, ago) => toDay(Date.now() - ago * DAY))

/** People don't use the app every day, so some days have no entry. */
function usageOn(days: string[]): UsageDay[] {
  return people.flatMap(({ id: userId }) => days
    .filter(day => randomBool(0.7) || hasStudied(userId, day))
    .map(day => ({
      userId,
      day,
      minutes: randomInt(12, 95),
      reviewedMinutes: randomInt(0, 50),
      shares: randomInt(0, 2),
      customerComments: randomInt(0, 4),
      recordingComments: randomInt(0, 3),
    })))
}

const usageDays = usageOn(lastThreeMonths)
let lastDay = lastThreeMonths[0]!

/** Adds the days that have begun since the back end was started. */
export function usageUntilNow(): UsageDay[] {
  while (lastDay < toDay()) {
    lastDay = addDays(lastDay, 1)
    usageDays.push(...usageOn([lastDay]))
  }
  return usageDays
}
