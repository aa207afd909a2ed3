import { expect, it, vi } from 'vitest'
import { isLockedElsewhere, withWindowLock } from './windowLock'

it('runs the task even if the browser refuses locks', async () => {
  const refuse = () => Promise.reject(new DOMException('The request was denied.', 'SecurityError'))
  vi.stubGlobal('navigator', { locks: { request: refuse, query: refuse } })
  expect(await withWindowLock('send', async () => 'sent')).toBe('sent')
  expect(await isLockedElsewhere('send')).toBe(false)
})
