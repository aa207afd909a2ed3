import { expect, it } from 'vitest'
import { addDays, toDay } from '@/utils/day'
import { dayLabel, momentsOf, peopleLabel } from './filters'

const member = (userId: string, userName: string) => ({ userId, userName, onTheJob: true })
const teams = [
  { teamId: '0', teamName: '空组', userInfoList: [] },
  { teamId: '1', teamName: '一组', userInfoList: [member('a', '陈婉清'), member('b', '周启航')] },
  { teamId: '2', teamName: '二组', userInfoList: [member('c', '沈立')] },
]

it.each([
  [[], ''],
  [['b'], '周启航'],
  [['b', 'c'], '二组'],
  [['b', 'a'], '一组'],
])('names the people %j "%s"', (ids, label) => {
  expect(peopleLabel(teams, ids)).toBe(label)
})

it.each([
  [[], '全部'],
  [[toDay(), toDay()], '今日'],
  [[addDays(toDay(), -6), toDay()], '近1周'],
  [[addDays(toDay(), -5), toDay()], '自定义'],
])('names the days %j "%s"', (days, label) => {
  expect(dayLabel(...momentsOf(days))).toBe(label)
})
