import type { TableClient } from '@/components/assessment/tableClient'
import { expect, it, vi } from 'vitest'
import { appDizevDraftTable } from '@/api/assessment'
import { carryWith } from '@/api/endpoint'
import { useCheckTable } from './useCheckTable'

const stored = new Map<string, unknown>()
vi.mock('@/components/unsent', () => ({ unsent: (key: string) => ({ read: () => stored.get(key), keep: (value: unknown) => stored.set(key, value), drop: () => stored.delete(key) }) }))

it('submits a table after its draft has arrived, which would open it again', async () => {
  const arrived: string[] = []
  carryWith(async ({ url }) => {
    if (url === appDizevDraftTable.path) {
      await new Promise(resolve => setTimeout(resolve, 20))
      arrived.push('draft')
    }
    return { code: '0', data: null }
  })
  const client = {
    visitInfo: async () => ({ code: '0', data: {} }),
    check: async () => ({ checkList: [{ fieldId: '1', fieldName: '付款方式', isShow: 1 }] }),
    submit: async () => {
      arrived.push('table')
      return { code: '0', data: null }
    },
  } as unknown as TableClient
  const { cards, load, answer, saveDraft, submit } = useCheckTable(() => true, Promise.resolve())
  await load({ client, eventRecordId: '7', key: '7' })
  answer(cards.value[0]!, { value: '组合贷款' })
  saveDraft()
  expect(await submit()).toBe(true)
  expect(arrived).toEqual(['draft', 'table'])
})

it('leaves what was typed with its visit, where only the customer is named', async () => {
  carryWith(async () => ({ code: '0', data: null }))
  let visitTime = '2027-01-02 10:00:00'
  const client = {
    visitInfo: async () => ({ code: '0', data: { visitTime } }),
    check: async () => ({ emptyList: [{ fieldId: '1', title: '意向户型', isShow: 1 }] }),
  } as unknown as TableClient
  const { cards, load, answer } = useCheckTable(() => true, Promise.resolve())
  const read = async () => {
    await load({ client, key: '11009' })
    return cards.value[0]!.value
  }
  await read()
  answer(cards.value[0]!, { value: '两房' })
  expect(await read()).toBe('两房')
  visitTime = '2027-01-04 15:00:00'
  expect(await read()).toBeUndefined()
})
