import type { StatQuery } from '@/api/analytics'
import type { Condition } from '@/utils/conditions'
import { expect, it } from 'vitest'
import { chatSse, createChat } from '@/api/agent'
import { dataVisit, intentCard, reportUserStat } from '@/api/analytics'
import { getVisitTeamApi, getVisitTimeApi, getVisitUserApi } from '@/api/analyticsDetail'
import { visitStatistic } from '@/api/cockpit'
import { fetchGraphListApi } from '@/api/portrait'
import { setCommonCache } from '@/api/portraitCache'
import { addDays, periodOfDays, toDay } from '@/utils/day'
import { asUser } from '../core/asUser'
import { conditionOn } from '../customers/customerFields'
import { percent } from './measures'
import { countListedCustomers, statQuery } from './testQueries'

const people = [
  ['a consultant', '13600002085'],
  ['a consultant who took over from another', '13600002105'],
  ['a manager', '13600002104'],
  ['an administrator', '13600002109'],
  ['the front desk', '13600002114'],
] as const
const filters: [name: string, groupIds: string[], conditions: Condition[]][] = [
  ['no filter', ['0'], []],
  ['one filter', ['0'], [conditionOn('tag_purpose', ['自住', '给父母'])]],
  ['two filters', ['0'], [conditionOn('tag_rooms', ['三房']), conditionOn('tag_concerns', ['学区', '价格'])]],
  ['a group', ['2'], []],
  ['a group of their own', ['902'], []],
]
const period = periodOfDays([addDays(toDay(), -27), toDay()])
const inPeriod = conditionOn('last_event_time', [period.startTime, period.endTime])
const sum = (numbers: (number | null)[]) => numbers.reduce<number>((total, number) => total + (number ?? 0), 0)
/** The number in a sentence of the assistant. */
const toldIn = (words: unknown) => Number(/\*\*(\d+)\*\*/.exec(String(words))?.[1] ?? 0)

const cases = people.flatMap(([who, phone]) => filters.map(([name, ...filter]) => [who, name, phone, ...filter] as const))
it.each(cases)('shows %s with %s the same number of customers on every page', async (who, name, phone, groupIds, conditions) => {
  const ask = await asUser(phone)
  const tempCondition = { groupIds, conditions: [...conditions, inPeriod] }
  const listed = await countListedCustomers(ask, tempCondition.conditions, groupIds)

  const { key } = await ask(setCommonCache, { cacheStr: JSON.stringify({ tempCondition }) })
  const { graphList: [drawn] } = await ask(fetchGraphListApi, { ...period, unknownSwitch: 1, key, tempCondition })
  const customerParam = { groupId: 0, tempCondition: { groupIds, conditions } } as unknown as StatQuery['customerParam']
  const request = { ...statQuery(period, { dimension: 'customer_num' }), customerParam }
  const side = { direction: 'left', offset: 0, size: 1, teamId: '', visitType: '' } as const
  const told = {
    portrait: drawn!.count,
    card: (await ask(dataVisit, request)).visitNumberDTO.totalVisit,
    intent: (await ask(intentCard, { ...request, config: '{}' })).intentLevels[0]!.total,
    teams: sum((await ask(getVisitTeamApi, { ...request, visitType: '' })).teams.map(({ value }) => value)),
    newest: (await ask(getVisitTimeApi, { ...request, ...side })).content[0]!.value,
    people: sum((await ask(getVisitUserApi, { ...request, visitType: '', teamId: '' })).ranks.map(({ value }) => value)),
  }
  expect(told).toEqual({ portrait: listed, card: listed, intent: listed, teams: listed, newest: listed, people: listed })
  if (!who.includes('desk') && name === 'no filter')
    expect(listed).toBeGreaterThan(0)
})

it.each(people)('shows %s the same numbers in the assistant, the cockpit and the monthly report', async (who, phone) => {
  const ask = await asUser(phone)
  const { chatId } = await ask(createChat, { module: 'customer' })
  const told = async (context: string) => toldIn((await ask(chatSse, { chatId, context })).context)
  const came = await countListedCustomers(ask, [inPeriod])
  expect(await Promise.all(['客户意向分布', '最近四周来访的客户有哪些'].map(told))).toEqual([await countListedCustomers(ask, []), came])
  if (/manager|admin/.test(who))
    expect((await ask(visitStatistic, { ...period, teamIds: [] })).visitCusStat.current).toBe(came)

  const inMonth = async (dimension: string) => (await ask(dataVisit, statQuery(periodOfDays(['2027-01-01', '2027-01-03']), { dimension }))).visitNumberDTO
  const [{ totalVisit: visitTotal }, { totalVisit: all, firstVisit: first }] = [await inMonth('visit_times'), await inMonth('customer_num')]
  expect((await ask(reportUserStat))?.business?.visit).toMatchObject({ visitTotal, againVisitRate: percent(all - first, all) })
})
