import { expect, it, vi } from 'vitest'
import { fetchMemoApi, getUserAuthorityApi } from '@/api/customerDetail'
import { carryWith } from '@/api/endpoint'
import { sendKeptMemos } from './keptMemos'
import { KEPT, useMemo } from './useMemo'

const stored = new Map<string, unknown>()
vi.mock('@/components/unsent', () => ({
  unsent: (key: string) => ({
    read: () => stored.get(key),
    keep: (value: unknown) => stored.set(key, value),
    drop: () => stored.delete(key),
  }),
  unsentAfter: (start: string) => [...stored.keys()].map(key => key.slice(start.length)),
}))
vi.mock('@/pl-base/utils/storage', () => ({ workplace: () => '501' }))

it('leaves what a colleague has written while the memo was open', async () => {
  let memo = '回电'
  carryWith(async ({ url, input }) => {
    if (url === fetchMemoApi.path)
      memo = (input as { memo: string }).memo
    return { code: '0', data: { id: '1', memo } }
  })
  const { read, change, save, draft } = useMemo('11009', () => true)
  await read()
  memo = '回电\n周六来'
  change({ memo: '回电，带合同' })
  await save(true)
  expect([memo, draft.memo], 'not while they type').toEqual(['回电\n周六来', '回电，带合同'])
  await save()
  expect([memo, draft.memo]).toEqual(Array.from({ length: 2 }).fill('回电，带合同\n周六来'))
  expect(stored.size).toBe(0)
})

it('sends what was kept only for customers that the user may still edit', async () => {
  const written: string[] = []
  carryWith(async ({ url, input }) => {
    const { tavoId } = input as { tavoId: string }
    if (url === fetchMemoApi.path)
      written.push(tavoId)
    return { code: '0', data: url === getUserAuthorityApi.path ? { authority: tavoId === '11041' ? 'VIEW' : 'EDIT' } : {} }
  })
  const left = { own: { memo: '带合同', reminderTime: '' }, before: { memo: '', reminderTime: '' } }
  stored.set(`${KEPT}11041`, left).set(`${KEPT}11009`, left)
  sendKeptMemos()
  await vi.waitFor(() => expect([...stored.keys()]).toEqual([`${KEPT}11041`]))
  expect(written).toEqual(['11009'])
})
