import { beforeEach, expect, it, vi } from 'vitest'
import { addDays, toDay } from '@/utils/day'
import { useAnalyticsScope } from './scope'

const stored = vi.hoisted(() => new Map<string, unknown>())
vi.mock('@/kit/storage', () => ({ get: (key: string) => stored.get(key), set: (key: string, value: unknown) => stored.set(key, value) }))
beforeEach(() => stored.clear())

const today = toDay()
const DAY = 86400000
const conditions = [{ fieldCode: 'intent_level', fieldName: '意向等级', fieldFormat: 2, values: ['A'] }]
const may = ['2026-05-01 00:00:00', '2026-05-31 23:59:59']
const context = { tempCondition: { tempCondition: { groupIds: [7], conditions } }, ptabIndex: '2', pdate: may, tabIndex: '4', estateId: '501' }

it.each([
  { title: 'nothing', record: undefined, dateType: 'day', start: addDays(today, -1), end: addDays(today, -1), filter: null, tab: '' },
  { title: 'a choice of today', record: { ...context, time: Date.now() }, dateType: 'month', start: '2026-05-01', end: '2026-05-31', filter: { groupId: 7 }, tab: '4' },
  { title: 'a choice of another day', record: { ...context, time: Date.now() - DAY }, dateType: 'day', start: addDays(today, -6), end: today, filter: null, tab: '4' },
  { title: 'a choice in another project', record: { ...context, time: Date.now(), estateId: '502' }, dateType: 'day', start: addDays(today, -1), end: addDays(today, -1), filter: null, tab: '' },
])('after $title shows $start to $end', ({ record, dateType, start, end, filter, tab }) => {
  stored.set('_FTR_PL_SELECT_ESTATE_INFO', { id: '501' })
  stored.set('lumen', record)
  const { query, tabIndex } = useAnalyticsScope()
  expect(query.value).toMatchObject({ dateType, startTime: `${start} 00:00:00`, endTime: `${end} 23:59:59` })
  expect(query.value.customerParam?.groupId).toBe(filter?.groupId)
  expect(tabIndex.value).toBe(tab)
})
