import { expect, it, vi } from 'vitest'
import { isLockedElsewhere, withWindowLock } from './windowLock'

it('goes on where the browser may store nothing and refuses its locks', async () => {
  const refuse = () => Promise.reject(new DOMException('The request was denied.', 'SecurityError'))
  vi.stubGlobal('navigator', { locks: { request: refuse, query: refuse } })
  expect(await withWindowLock('send', async () => 'sent')).toBe('sent')
  expect(await isLockedElsewhere('send')).toBe(false)
})
