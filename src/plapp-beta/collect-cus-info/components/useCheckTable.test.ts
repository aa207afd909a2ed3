import type { TableClient } from '@/components/assessment/tableClient'
import type { TableField } from '@/utils/answers'
import { expect, it, vi } from 'vitest'
import { appDizevDraftTable, fetchSkipQuestionRuleApi, readForDraft } from '@/api/assessment'
import { setSender } from '@/api/endpoint'
import { useCheckTable } from './useCheckTable'

const stored = new Map<string, unknown>()
vi.mock('@/components/unsent', () => ({ unsent: (key: string) => ({ read: () => stored.get(key), keep: (value: unknown) => stored.set(key, value), drop: () => stored.delete(key) }) }))

/** Answers each request with the entry of `answers` for its path. Returns a list to which arriving drafts are added. */
function serve(answers: Record<string, unknown>): string[] {
  const arrived: string[] = []
  setSender(async ({ url, input }) => {
    await new Promise(resolve => setTimeout(resolve, 5))
    if (url === appDizevDraftTable.path)
      arrived.push(`draft ${textsOf((input as { fieldDataList: TableField[] }).fieldDataList)}`)
    return { code: '0', data: answers[url] ?? null }
  })
  return arrived
}
const textsOf = (fields: TableField[]) => fields.map(({ value }) => value).join()
const field = (fieldId: string, value: string, more = {}) => ({ fieldId, title: fieldId, bizValueType: 3, value, isShow: true, ...more })

it('takes over new answers from colleagues, not from recordings, and asks their follow-up questions', async () => {
  const skipRule = { fieldId: '首付', relation: 'all', conditions: [{ name: 'a', rule: { fieldId: '贷款', values: [{ valueId: '1' }] } }] }
  const table = { status: 0, checkList: [field('贷款', ''), field('首付', '', { required: 1 }), field('户型', '两房'), field('预算', '')], emptyList: [field('用途', '')] }
  const answers = { [fetchSkipQuestionRuleApi.path]: [skipRule], [readForDraft.path]: table as object }
  const arrived = serve(answers)
  let now: object = table
  const client = {
    visitInfo: async () => ({ code: '0', data: {} }),
    loadTable: async () => now,
    submit: async (fields: TableField[]) => {
      arrived.push(`table ${textsOf(fields)}`)
      return { code: '0', data: null }
    },
  } as unknown as TableClient
  const { cards, load, answer, saveDraft, mergeUpdates, findFault, submit } = useCheckTable(() => true, Promise.resolve())
  await load({ client, eventRecordId: '7', key: '7' })

  answer(cards.value.find(({ fieldId }) => fieldId === '预算')!, { value: '300万' })
  answers[readForDraft.path] = { ...table, checkList: [field('户型', '三房')] }
  saveDraft()
  now = { status: 1, checkList: [field('用途', '自住')], emptyList: [], completeList: [field('贷款', '有'), field('首付', ''), field('户型', '四房'), field('预算', '200万')] }
  await mergeUpdates()
  expect(findFault()).toMatchObject({ question: { fieldId: '首付' }, fault: 'missing' })

  answer(cards.value.find(({ fieldId }) => fieldId === '首付')!, { value: '三成' })
  answers[readForDraft.path] = now
  saveDraft()
  await mergeUpdates()
  expect(await submit()).toBe(true)
  expect(arrived).toEqual(['draft ,,三房,300万,', 'table 有,三成,四房,300万,'])
})

it('saves an answer that is changed back, and keeps a colleague\'s later change', async () => {
  let stored: object[] = [field('户型', '三房'), field('预算', '')]
  setSender(async ({ url, input }) => {
    if (url === appDizevDraftTable.path)
      stored = (input as { fieldDataList: object[] }).fieldDataList
    return { code: '0', data: url === readForDraft.path ? { checkList: stored } : null }
  })
  const client = { visitInfo: async () => ({ code: '0' }), loadTable: async () => ({ checkList: stored }) } as unknown as TableClient
  const { cards, load, answer, saveDraft } = useCheckTable(() => true, Promise.resolve())
  await load({ client, eventRecordId: '8', key: '8' })
  const draft = async (at: number, value: string) => {
    answer(cards.value[at]!, { value })
    saveDraft()
    await vi.waitFor(() => expect(stored[at]).toMatchObject({ value }))
  }
  await draft(1, '300万')
  await draft(0, '四房')
  stored = [stored[0]!, field('预算', '500万')]
  await draft(0, '三房')
  expect(textsOf(stored as TableField[])).toBe('三房,500万')
})

it('restores unsent answers only for the same visit, and hides questions that they rule out', async () => {
  const rule = { fieldId: '2', relation: 'all', conditions: [{ name: 'a', rule: { fieldId: '1', values: [{ valueId: '0' }] } }] }
  setSender(async ({ url }) => ({ code: '0', data: url === fetchSkipQuestionRuleApi.path ? [rule] : null }))
  let visitTime = '2027-01-02 10:00:00'
  const client = {
    visitInfo: async () => ({ code: '0', data: { visitTime } }),
    loadTable: async () => ({ emptyList: [{ fieldId: '1', title: '意向户型', isShow: 1 }, { fieldId: '2', title: '不买的原因', isShow: 1 }] }),
  } as unknown as TableClient
  const { cards, load, answer } = useCheckTable(() => true, Promise.resolve())
  const read = async () => {
    await load({ client, key: '11009' })
    return cards.value.map(({ value }) => value)
  }
  await read()
  answer(cards.value[0]!, { value: '两房' })
  expect(await read()).toEqual(['两房'])
  visitTime = '2027-01-04 15:00:00'
  expect(await read()).toEqual([undefined, undefined])
})
