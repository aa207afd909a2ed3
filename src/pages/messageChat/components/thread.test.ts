import type { Message } from '@/api/chat'
import { expect, it } from 'vitest'
import { DAY } from '@/utils/date'
import { addUnsent, insertMessages } from './thread'

it('adds a message once that has arrived both by itself and with the history', () => {
  const [first, second] = [1, 2].map(sequence => ({ ID: `${sequence}`, sequence }) as Message)
  expect(insertMessages([], [first!, second!, second!])).toEqual([[first, second]])
})

it('shows what failed today below the newest message, and what failed earlier where it was written, also while it is sent again', () => {
  const from = (daysAgo: number, status = 'success') => ({ ID: `${status} ${daysAgo}`, time: (Date.now() - daysAgo * DAY) / 1000, status }) as Message
  const pages = addUnsent([[from(9), from(7)], [from(0)]], [from(10, 'fail'), from(8, 'unSend'), from(0.1, 'fail')])
  expect(pages.map(page => page.map(({ ID }) => ID))).toEqual([['fail 10'], ['success 9', 'unSend 8', 'success 7'], ['success 0', 'fail 0.1']])
})
