import type { Todo } from '@/api/customerDetail'
import { expect, it, vi } from 'vitest'
import { setSender } from '@/api/endpoint'
import { openStorage } from '@/kit/storage'
import { setRoleInfoSync } from '@/pl-base/utils/storage'
import { useTodos } from './useTodos'

const todos: Todo[] = [
  { id: '1', linkCode: 'dizev_cus_sale_perfect', status: 0, title: '客户来访案场，需盘客' },
  { id: '2', linkCode: 'memo_reminder', status: 0, title: '备忘提醒：带上资料' },
]

it.each([
  ['marks a meeting todo as done if the manager may not lead meetings', false, ['/1/done'], 1],
  ['leaves a meeting todo open if the right to lead meetings is unknown', undefined, [], 1],
  ['offers the meeting before the memo reminder', true, ['meeting'], 0],
])('%s', async (_, mayLead, expected, memos) => {
  vi.stubGlobal('localStorage', Object.create({ setItem() {}, removeItem() {} }))
  await openStorage({ secret: [], survivesClear: () => false })
  setRoleInfoSync({ estateRole: { roleCode: 'projectMgr' } } as Parameters<typeof setRoleInfoSync>[0])
  const done: string[] = []
  setSender(async ({ url }) => {
    done.push(url.slice(url.indexOf('/todo') + '/todo'.length))
    return { code: '0', data: null }
  })
  const openMemo = vi.fn()
  const meeting = { start: async () => void done.push('meeting'), showSummary: async () => true }
  const { handleTodoList } = useTodos({ ids: () => ({}), hasSop: async () => mayLead, show: () => {}, openMemo, meeting })

  await handleTodoList(todos)
  expect(done).toEqual(expected)
  expect(openMemo).toHaveBeenCalledTimes(memos)
})
