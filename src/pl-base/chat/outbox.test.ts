import type { Message } from '@/api/chat'
import { expect, it, vi } from 'vitest'
import { addToOutbox, isUnsent, unsentIn } from './outbox'

let accId = 'im-101'
vi.mock('./outboxStore', () => ({ readAll: async () => [], keep: async () => {}, drop: async () => {} }))
vi.mock('../utils/storage', () => ({ getImInfo: () => ({ accId }) }))
vi.mock('../utils/log', () => ({ logFailure: () => {} }))

it('shows an unsent message only to its writer, and only in its own conversation', () => {
  const message = addToOutbox({ ID: '1', conversationID: 'C2Cim-104', from: 'im-101', type: 'TextElem', payload: { text: '三点见' } } as unknown as Message)
  expect(isUnsent(message)).toBe(true)
  expect(unsentIn('C2Cim-104')).toEqual([message])
  expect(unsentIn('C2Cim-105')).toEqual([])
  accId = 'im-102'
  expect(unsentIn('C2Cim-104')).toEqual([])
})
