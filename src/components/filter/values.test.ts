import type { FilterKey } from './filters'
import type { FilterValues } from './values'
import { afterAll, beforeAll, expect, it, vi } from 'vitest'
import { toTime } from '@/utils/date'
import { chipOf, getEmptyValues, problemOf } from './values'

beforeAll(() => void vi.useFakeTimers({ now: toTime('2024-05-15 18:00') }))
afterAll(() => void vi.useRealTimers())

const member = (userId: string, userName: string) => ({ userId, userName, onTheJob: true })
const sources = {
  teams: [
    { teamId: '1', teamName: '一组', userInfoList: [member('a', '陈婉清'), member('b', '周启航')] },
    { teamId: '2', teamName: '二组', userInfoList: [member('c', '沈立')] },
  ],
  tagGroups: [{ typeId: 'rooms', typeName: '意向户型', valueList: [{ valueId: 'r4', valueName: '四房' }] }],
}

it.each<[FilterKey, FilterValues, label: string, chosen: boolean]>([
  ['dateAll', { startTime: '', endTime: '' }, '全部', false],
  ['date', { startTime: '', endTime: '' }, '今日', false],
  ['dateAll', { startTime: '2024-05-09 00:00:00', endTime: '2024-05-15 23:59:59' }, '近1周', true],
  ['dateAll', { startTime: '2024-05-09 00:00:00', endTime: '2024-05-14 23:59:59' }, '自定义', true],
  ['hasWarn', { hasWarn: '' }, '全部预警', false],
  ['hasWarn', { hasWarn: false }, '无预警', true],
  ['intentLevelAi', {}, '全部意向', false],
  ['dizevStatus', { dizevStatus: ['-1', '0'] }, '未完善', true],
  ['majorUserIds', { majorUserIds: ['b'] }, '周启航', true],
  ['majorUserIds', { majorUserIds: ['b', 'c'] }, '二组', true],
  ['majorUserIds', { majorUserIds: [] }, '全部主销', false],
  ['portraitTypeIds', { portraitTypeIds: ['rooms'] }, '意向户型', true],
  ['portraitValueIds', { portraitTypeIds: ['rooms'], portraitValueIds: ['r4'] }, '四房', true],
  ['portraitValueIds', { portraitTypeIds: [], portraitValueIds: ['r4'] }, '全部标签点', false],
  ['visitTimer', { visitTimer: [0, 30] }, '接待时长', true],
  ['visitTimer', { visitTimer: [0, 1000] }, '接待时长', false],
  ['visitTimer', { visitTimer: [0, 0] }, '接待时长', false],
])('the chip of %s shows %j as "%s"', (key, values, label, chosen) => {
  expect(chipOf(key, values, {}, sources)).toEqual({ key, label, chosen })
})

it('clears every field, but resets a required date to today', () => {
  const values = { fromDate: '2024-01-01 00:00:00', toDate: '2024-01-02 23:59:59', compRate: [1, 2], hasWarn: false }
  expect(getEmptyValues(values, ['dateAll'], { startTime: 'fromDate', endTime: 'toDate' })).toEqual({ fromDate: '', toDate: '', compRate: [], hasWarn: '' })
  expect(getEmptyValues(values, ['date'], { startTime: 'fromDate', endTime: 'toDate' })).toMatchObject({ fromDate: '2024-05-15 00:00:00', toDate: '2024-05-15 23:59:59' })
})

it.each<[FilterKey, FilterValues, string]>([
  ['dateAll', { startTime: '2024-05-01 00:00:00', endTime: null }, '请选择时间段范围'],
  ['serviceScore', { serviceScore: [60, 50] }, '请填写正确的服务分区间'],
  ['serviceScore', { serviceScore: [60, 0] }, ''],
  ['serviceScore', { serviceScore: [] }, ''],
])('%s with %j: "%s"', (key, values, problem) => {
  expect(problemOf(key, values, {})).toBe(problem)
})
