import { DAY } from '@/utils/date'
import { toDay } from '@/utils/day'
import { createChance } from './chance'
import { people } from './people'

/** How somebody used the app on a day. */
export interface UsageDay {
  userId: string
  day: string
  minutes: number
  reviewedMinutes: number
  studies: number
  shares: number
  customerComments: number
  recordingComments: number
}

const { whole, happens } = createChance(20260519)

/** The last three months; nobody works every day. */
export const usageDays: UsageDay[] = people.flatMap(({ id: userId }) => Array.from({ length: 90 }, (_, ago) => toDay(Date.now() - ago * DAY))
  .filter(() => happens(0.7))
  .map(day => ({
    userId,
    day,
    minutes: whole(12, 95),
    reviewedMinutes: whole(0, 50),
    studies: whole(0, 3),
    shares: whole(0, 2),
    customerComments: whole(0, 4),
    recordingComments: whole(0, 3),
  })))
