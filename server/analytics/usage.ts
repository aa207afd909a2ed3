import { DAY } from '@/utils/date'
import { toDay } from '@/utils/day'
import { people } from '../account/people'
import { createChance } from '../core/chance'
import { studies } from '../scripts/essays'

/** How somebody used the app on a day. */
export interface UsageDay {
  userId: string
  day: string
  minutes: number
  reviewedMinutes: number
  shares: number
  customerComments: number
  recordingComments: number
}

const { whole, happens } = createChance(20260519)

const hasStudied = (id: string, day: string) => studies.some(({ userId, createTime }) => userId === id && toDay(createTime) === day)

const lastThreeMonths = Array.from({ length: 90 }, (_, ago) => toDay(Date.now() - ago * DAY))

/** People don't use the app every day, so some days have no entry. */
export const usageDays: UsageDay[] = people.flatMap(({ id: userId }) => lastThreeMonths
  .filter(day => happens(0.7) || hasStudied(userId, day))
  .map(day => ({
    userId,
    day,
    minutes: whole(12, 95),
    reviewedMinutes: whole(0, 50),
    shares: whole(0, 2),
    customerComments: whole(0, 4),
    recordingComments: whole(0, 3),
  })))
