import { expect, it, vi } from 'vitest'
import { fetchMemoApi } from '@/api/customerDetail'
import { carryWith } from '@/api/endpoint'
import { useMemo } from './useMemo'

const stored = new Map<string, unknown>()
vi.mock('@/components/unsent', () => ({ unsent: (key: string) => ({ read: () => stored.get(key), keep: (value: unknown) => stored.set(key, value), drop: () => stored.delete(key) }) }))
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
