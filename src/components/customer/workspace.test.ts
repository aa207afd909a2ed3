import type { Condition } from '@/utils/conditions'
import { beforeEach, expect, it, vi } from 'vitest'
import { openStorage, set } from '@/kit/storage'
import { storageKey } from '@/pl-base/utils/storage'
import * as workspace from './workspace'

const asks = (fieldCode: string, ...values: string[]): Condition => ({ fieldCode, fieldFormat: 1, values })
const entry = (...conditions: Condition[]) => ({ groupId: '1', tempCondition: { groupIds: ['1'], conditions } })
const valuesOf = (conditions: Condition[]) => Object.fromEntries(conditions.map(({ fieldCode, values }) => [fieldCode, values[0]]))

beforeEach(async () => {
  vi.stubGlobal('localStorage', Object.create({ setItem() {}, removeItem() {} }))
  await openStorage({ secret: [], keep: () => false })
  workspace.clearCurrentTemporaryGroupInfo()
  workspace.clearCurrentTempInfo()
})

it('lays each page over those it was reached from, and what is pending over all', () => {
  workspace.setHistPageList(entry(asks('rooms', '三房')))
  workspace.setHistPageList(entry(asks('rooms', '四房'), asks('home', '滨江区')))
  const [first, second] = workspace.getTemporaryGroupInfoKeys()
  expect(valuesOf(workspace.tidyAllHistoryInfo().conditions)).toEqual({ rooms: '四房', home: '滨江区' })

  workspace.setTemporaryGroupInfo(entry(asks('home', '西湖区')))
  expect(valuesOf(workspace.conditionsInForce().conditions)).toEqual({ rooms: '四房', home: '西湖区' })

  // Opened from the first page again, the new one knows nothing of the second.
  workspace.setHistPageList(entry(asks('work', '武林商圈')), first)
  expect(valuesOf(workspace.getActionAndTemp().conditions)).toEqual({ rooms: '三房', work: '武林商圈' })

  workspace.delHistoryByKey(first!)
  expect(valuesOf(workspace.tidyAllHistoryInfo().conditions)).toEqual({ work: '武林商圈' })
  workspace.setLastActiveHistKey(second)
  expect(valuesOf(workspace.conditionsInForce().conditions)).toEqual({ rooms: '四房', home: '滨江区' })
})

it('keeps every project\'s temporary group apart', () => {
  workspace.setTempGroupInfo(entry(asks('rooms', '三房')))
  set(storageKey.estateInfo, { id: '502' })
  expect(workspace.tidyTempGroup().conditions).toEqual([])
  set(storageKey.estateInfo, { id: '501' })
})

it('remembers the last twenty filters', () => {
  for (let at = 0; at < 21; at++)
    workspace.saveRecentFilters(entry(asks('rooms', String(at))))
  const recent = workspace.getRecentFilters()
  expect([recent.length, recent[0]!.params.tempCondition.conditions![0]!.values]).toEqual([20, ['20']])
})
