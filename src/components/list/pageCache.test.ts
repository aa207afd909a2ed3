import { beforeEach, expect, it, vi } from 'vitest'
import { usePagedList } from './usePagedList'

const now = { token: '', place: '' }
vi.mock('@/pl-base/utils/storage', () => ({ getToken: () => now.token, getWorkplaceKey: () => now.place }))
beforeEach(() => Object.assign(now, { token: 'first login', place: 'chen in the first project' }))

const open = (answer: Promise<{ content: string[], total: number }> = new Promise(() => {})) => usePagedList(() => answer, { cacheKey: () => 'customers' })
const rows = { content: ['tang', 'shen'], total: 24 }

it('shows the cached list at once, only to the same user in the same project', async () => {
  await open(Promise.resolve(rows)).reset()
  now.place = 'chen in the second project'
  expect(open().list).toEqual([])
  now.place = 'chen in the first project'
  const again = open(Promise.reject(new Error('refused')))
  expect(again).toMatchObject({ list: rows.content, total: 24 })
  await again.reset({ clear: true })
  expect(again, 'a refusal takes nothing away').toMatchObject({ list: rows.content, total: 24, failed: true })
})

it('clears the cached list after a sign-out, and ignores an answer that arrives later', async () => {
  await open(Promise.resolve(rows)).reset()
  let arrive = (_: typeof rows) => {}
  const late = open(new Promise(resolve => arrive = resolve)).reset()
  now.token = 'second login'
  expect(open().list).toEqual([])
  arrive(rows)
  await late
  expect(open().list).toEqual([])
})
