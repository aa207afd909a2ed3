import { expect, it, vi } from 'vitest'
import { fetchMemoApi, getUserAuthorityApi } from '@/api/customerDetail'
import { NO_ANSWER, setSender } from '@/api/endpoint'
import { sendUnsentMemos } from './keptMemos'
import { MEMO_KEY_PREFIX, useMemo } from './useMemo'

const stored = new Map<string, unknown>()
vi.mock('@/components/unsent', () => ({
  unsent: (key: string) => ({
    read: () => stored.get(key),
    keep: (value: unknown) => stored.set(key, value),
    drop: () => stored.delete(key),
  }),
  unsentAfter: (start: string) => [...stored.keys()].map(key => key.slice(start.length)),
}))
vi.mock('@/pl-base/utils/storage', () => ({ getWriterKey: () => '501' }))

let memo = ''
function serveMemo(words: string) {
  memo = words
  setSender(async ({ url, input }) => {
    if (url === fetchMemoApi.path)
      memo = (input as { memo: string }).memo
    return { code: '0', data: { id: '1', memo } }
  })
}

it('keeps what a colleague has written while the memo was open', async () => {
  stored.clear()
  serveMemo('回电')
  const { read, change, save, finish, draft } = useMemo('11009', () => true)
  await read()
  memo = '回电\n周六来'
  change({ memo: '回电，带合同' })
  await save(true)
  expect([memo, draft.memo], 'not while they type').toEqual(['回电\n周六来', '回电，带合同'])
  await save()
  expect([memo, draft.memo]).toEqual(Array.from({ length: 2 }).fill('回电，带合同\n周六来'))
  expect(stored.size).toBe(0)

  memo += '\n带父母'
  await finish()
  change({ memo: `${draft.memo}！` })
  await save()
  expect(memo).toBe('回电，带合同\n周六来！\n带父母')
})

it('does not repeat text that another window has already saved', async () => {
  serveMemo('')
  const { read, change, save } = useMemo('11009', () => true)
  await read()
  change({ memo: '带父母来' })
  await useMemo('11009', () => true).save()
  change({ memo: '带父母来，周六' })
  await save()
  expect(memo).toBe('带父母来，周六')
})

it('sends unsent memos only for customers that the user may still edit', async () => {
  const left = { own: { memo: '带合同', reminderTime: '' }, before: { memo: '', reminderTime: '' } }
  stored.set(`${MEMO_KEY_PREFIX}11041`, left).set(`${MEMO_KEY_PREFIX}11009`, left)
  setSender(async () => ({ code: NO_ANSWER, data: null }))
  sendUnsentMemos()
  await new Promise(resolve => setTimeout(resolve))

  const written: string[] = []
  setSender(async ({ url, input }) => {
    const { tavoId } = input as { tavoId: string }
    if (url === fetchMemoApi.path)
      written.push(tavoId)
    return { code: '0', data: url === getUserAuthorityApi.path ? { authority: tavoId === '11041' ? 'VIEW' : 'EDIT' } : {} }
  })
  sendUnsentMemos()
  await vi.waitFor(() => expect([...stored.keys()]).toEqual([`${MEMO_KEY_PREFIX}11041`]))
  expect(written).toEqual(['11009'])
})
