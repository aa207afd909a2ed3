import { beforeEach, expect, it, vi } from 'vitest'
import { periodCondition } from '@/utils/conditions'
import { addDays, toDay } from '@/utils/day'
import { clearCurrentTempInfo, setHistPageList, setTempGroupInfo, withFilterOf } from '@/work/customerBook/filterHistory'
import { initFilter, useAnalyticsScope } from './scope'

const stored = vi.hoisted(() => new Map<string, unknown>())
vi.mock('@/kit/storage', () => ({ get: (key: string) => stored.get(key), set: (key: string, value: unknown) => stored.set(key, value) }))
vi.mock('@/kit/pages', () => ({ pageStack: () => [{ path: '/plapp-lumen/index', query: {} }] }))
beforeEach(() => stored.clear())

const today = toDay()
const DAY = 86400000
const conditions = [{ fieldCode: 'intent_level', fieldName: '意向等级', fieldFormat: 2 as const, values: ['A'] }]
const may = ['2026-05-01 00:00:00', '2026-05-31 23:59:59']
const context = { ptabIndex: '2', pdate: may, tabIndex: '4', estateId: '501' }

it.each([
  { title: 'no earlier choice', record: undefined, dateType: 'day', start: addDays(today, -1), end: addDays(today, -1), tab: '' },
  { title: 'a choice of today', record: { ...context, time: Date.now() }, dateType: 'month', start: '2026-05-01', end: '2026-05-31', tab: '4' },
  { title: 'a choice of another day', record: { ...context, time: Date.now() - DAY }, dateType: 'day', start: addDays(today, -6), end: today, tab: '4' },
  { title: 'a choice in another project', record: { ...context, time: Date.now(), estateId: '502' }, dateType: 'day', start: addDays(today, -1), end: addDays(today, -1), tab: '' },
])('after $title shows $start to $end', ({ record, dateType, start, end, tab }) => {
  stored.set('_FTR_PL_SELECT_ESTATE_INFO', { id: '501' })
  stored.set('lumen', record)
  const { query, tabIndex } = useAnalyticsScope()
  expect(query.value).toMatchObject({ dateType, startTime: `${start} 00:00:00`, endTime: `${end} 23:59:59` })
  expect(tabIndex.value).toBe(tab)
})

it('takes over the customer book\'s filter once, and keeps it for that day', () => {
  const filterBook = (level: string) => withFilterOf('book', () => setTempGroupInfo({ groupId: '0', tempCondition: { conditions: [{ ...conditions[0]!, values: [level] }] } }))
  const counted = () => {
    initFilter()
    return useAnalyticsScope().query.value.customerParam?.tempCondition.conditions[0]?.values
  }
  filterBook('A')
  expect(counted()).toEqual(['A'])
  filterBook('B')
  expect(counted()).toEqual(['A'])
  stored.set('lumen', { ...stored.get('lumen') as object, time: Date.now() - DAY })
  expect(counted()).toBeUndefined()
})

it('uses the current customer filter, and starts with its period', () => {
  setTempGroupInfo({ groupId: '0', tempCondition: { groupIds: ['2'], conditions: [...conditions, periodCondition(may)] } })
  const { query, refreshFilter: takeFilter } = useAnalyticsScope()
  expect(query.value).toMatchObject({ dateType: 'day', startTime: may[0], endTime: may[1] })
  expect(query.value.customerParam?.tempCondition).toMatchObject({ groupIds: ['2'], conditions: [{ fieldCode: 'intent_level', values: ['A'] }] })
  clearCurrentTempInfo()
  takeFilter()
  expect(query.value.customerParam).toBeNull()
})

it('covers all time while the portrait of a group is open', () => {
  setHistPageList({ groupId: '2', tempCondition: { groupIds: ['2'], conditions: [] } })
  expect(useAnalyticsScope().query.value).toMatchObject({ dateType: 'total', startTime: '2023-01-01 00:00:00', endTime: `${today} 23:59:59` })
})
