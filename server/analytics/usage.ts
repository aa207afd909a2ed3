import { DAY } from '@/utils/date'
import { toDay } from '@/utils/day'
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
export const usageDays: UsageDay[] = people.flatMap(({ id: userId }) => lastThreeMonths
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
