import type { Message } from '@/api/chat'
import { expect, it } from 'vitest'
import { insertMessages } from './thread'

it('adds a message once that has arrived both by itself and with the history', () => {
  const [first, second] = [1, 2].map(sequence => ({ ID: `${sequence}`, sequence }) as Message)
  expect(insertMessages([], [first!, second!, second!])).toEqual([[first, second]])
})
