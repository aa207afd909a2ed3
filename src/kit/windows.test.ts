import { expect, it, vi } from 'vitest'
import { isDoneElsewhere, oneWindow } from './windows'

it('goes on where the browser may store nothing and refuses its locks', async () => {
  const refuse = () => Promise.reject(new DOMException('The request was denied.', 'SecurityError'))
  vi.stubGlobal('navigator', { locks: { request: refuse, query: refuse } })
  expect(await oneWindow('send', async () => 'sent')).toBe('sent')
  expect(await isDoneElsewhere('send')).toBe(false)
})
