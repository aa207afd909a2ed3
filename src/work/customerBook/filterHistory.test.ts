import type { Condition } from '@/utils/conditions'
import { beforeEach, expect, it, vi } from 'vitest'
import { get, openStorage, set } from '@/kit/storage'
import { storageKey } from '@/pl-base/utils/storage'
import * as workspace from './filterHistory'
import { getRecentFilters, saveRecentFilters } from './recentFilters'

const asks = (fieldCode: string, ...values: string[]): Condition => ({ fieldCode, fieldFormat: 1, values })
const entry = (...conditions: Condition[]) => ({ groupId: '1', tempCondition: { groupIds: ['1'], conditions } })
const valuesOf = (conditions: Condition[]) => Object.fromEntries(conditions.map(({ fieldCode, values }) => [fieldCode, values[0]]))

beforeEach(async () => {
  vi.stubGlobal('localStorage', Object.create({ setItem() {}, removeItem() {} }))
  await openStorage({ secret: [], survivesClear: () => false })
  workspace.clearCurrentTemporaryGroupInfo()
  workspace.clearCurrentTempInfo()
})

it('combines the filters of the pages that led here, and the latest choice wins', () => {
  workspace.setHistPageList(entry(asks('rooms', '三房')))
  workspace.setHistPageList(entry(asks('rooms', '四房'), asks('home', '滨江区')))
  const [first, second] = workspace.getTemporaryGroupInfoKeys()
  expect(valuesOf(workspace.tidyAllHistoryInfo().conditions)).toEqual({ rooms: '四房', home: '滨江区' })

  workspace.setTemporaryGroupInfo(entry(asks('home', '西湖区')))
  expect(valuesOf(workspace.getActiveConditions().conditions)).toEqual({ rooms: '四房', home: '西湖区' })

  // This page continues from the first one, so it does not contain the second one's condition.
  workspace.setHistPageList(entry(asks('work', '武林商圈')), first)
  expect(valuesOf(workspace.getActionAndTemp().conditions)).toEqual({ rooms: '三房', work: '武林商圈' })

  workspace.delHistoryByKey(first!)
  expect(valuesOf(workspace.tidyAllHistoryInfo().conditions)).toEqual({ work: '武林商圈' })
  workspace.setLastActiveHistKey(second)
  expect(valuesOf(workspace.getActiveConditions().conditions)).toEqual({ rooms: '四房', home: '滨江区' })
})

it('undoes one choice after the other, even across pages', () => {
  workspace.setHistPageList(entry(asks('rooms', '三房')))
  const [first] = workspace.getTemporaryGroupInfoKeys()
  workspace.setHistPageList(entry(asks('home', '滨江区')), first)
  workspace.setHistPageList(entry(asks('work', '武林商圈')), first)
  workspace.setTemporaryGroupInfo(entry(asks('bought', '首次置业')))
  const steps = []
  for (; workspace.canStepBack(); workspace.stepBack())
    steps.push(Object.keys(valuesOf(workspace.getActiveConditions().conditions)))
  expect([...steps, Object.keys(valuesOf(workspace.getActiveConditions().conditions))]).toEqual([['rooms', 'work', 'bought'], ['rooms', 'work'], ['rooms']])
})

it('keeps a filter after its portrait was viewed, but sets none for a whole group', () => {
  workspace.setHistPageList({ ...entry(asks('rooms', '三房')), groupId: '0' })
  workspace.endPortraitPreview()
  expect([workspace.getTemporaryGroupInfoKeys(), valuesOf(workspace.tidyTempGroup().conditions)]).toEqual([[], { rooms: '三房' }])
  workspace.clearCurrentTempInfo()
  workspace.setHistPageList({ ...entry(), groupId: '2' })
  expect([workspace.endPortraitPreview(), workspace.isFilter(workspace.getActiveConditions())]).toEqual(['2', false])
})

it.each([
  ['also clears the same filter in the customer book', '三房', {}],
  ['keeps another filter in the customer book', '四房', { rooms: '四房' }],
])('clearing the filter of the figures %s', (_, rooms, left) => {
  workspace.setTempGroupInfo(entry(asks('rooms', rooms)))
  workspace.withFilterOf('figures', () => {
    workspace.setTempGroupInfo(entry(asks('rooms', '三房')))
    workspace.clearFilter()
    expect(workspace.getActiveConditions().conditions).toEqual([])
  })
  expect(valuesOf(workspace.getActiveConditions().conditions)).toEqual(left)
})

it('ignores stored filters in an outdated format', () => {
  workspace.setHistPageList(entry(asks('rooms', '三房')))
  const [name] = Object.keys(get<object>('_AI_CUSTOMER_TEMPORARY_GROUP')!).filter(name => name.startsWith('hist_'))
  set('_AI_CUSTOMER_TEMPORARY_GROUP', { [name!]: { historyKeys: ['history_1'], historyMap: {}, lastActiveKey: '' } })
  expect(workspace.getActiveConditions()).toEqual({ groupIds: [], conditions: [] })
})

it('keeps a separate temporary group for each project', () => {
  workspace.setTempGroupInfo(entry(asks('rooms', '三房')))
  set(storageKey.estateInfo, { id: '502' })
  expect(workspace.tidyTempGroup().conditions).toEqual([])
  set(storageKey.estateInfo, { id: '501' })
})

it('remembers the last twenty filters', () => {
  for (let at = 0; at < 21; at++)
    saveRecentFilters(entry(asks('rooms', String(at))))
  const recent = getRecentFilters()
  expect([recent.length, recent[0]!.params.tempCondition.conditions![0]!.values]).toEqual([20, ['20']])
})
