import type { Ask } from '../core/asUser'
import type { StatQuery } from '@/api/analytics'
import type { Condition } from '@/utils/conditions'
import { expect, it } from 'vitest'
import {
  cardStat,
  dataJobPerformance,
  dataResistancePoint,
  dataUsageData,
  dataVisit,
  dealCard,
  hotWordsStatList,
  intentCard,
  needCardStat,
  projectSaleStat,
  riskAllStat,
  riskStat,
  visitStat,
  visitTimerStat,
  workQualityStat,
} from '@/api/analytics'
import {
  demandTalk,
  geAttentionListApi,
  getAttantionTotaleApi,
  getDealTeamApi,
  getDealTimeApi,
  getDealUserApi,
  getDisplayTimeApi,
  getDisplayUserApi,
  getHotWordUserApi,
  getIntentTeamApi,
  getIntentTimeApi,
  getIntentUserApi,
  getQualityTimeApi,
  getSellUserhApi,
  getSpecialCountUserApi,
  getTimeTeamApi,
  getTimeTimeApi,
  getTimeUserApi,
  getVisitTeamApi,
  getVisitTimeApi,
  getVisitUserApi,
  getWarnCountUserApi,
  geUseTimeApi,
  geUseUserApi,
  salesTalk,
  speechDetailApi,
} from '@/api/analyticsDetail'
import { visitList } from '@/api/visitList'
import { periodOfDays } from '@/utils/day'
import { asUser } from '../core/asUser'
import { conditionOn } from '../customers/customerFields'
import { countListedCustomers, statQuery } from './testQueries'

function query(dateType: string, first: string, last: string, config?: object): StatQuery {
  return statQuery(periodOfDays([first, last]), config, dateType)
}
const spans: [dateType: string, first: string, last: string][] = [
  ['day', '2026-11-24', '2026-12-03'],
  ['week', '2026-12-28', '2027-01-03'],
  ['month', '2026-12-01', '2026-12-31'],
]
const first = { direction: 'left', offset: 0, size: 10, teamId: '' } as const
const all = { page: 1, size: 1000 }

/** Returns the length of the list that a figure opens, for these consultants or, without any, for all. */
type Behind = (ask: Ask, query: StatQuery, userIds: string[]) => Promise<number>

function customersBehind(...more: Condition[]): Behind {
  return (ask, { startTime, endTime }, userIds) => {
    const [period, people] = [conditionOn('last_event_time', [startTime, endTime]), conditionOn('user_id', userIds)]
    return countListedCustomers(ask, [period, people, ...more])
  }
}
function visitsBehind(more: object): Behind {
  return async (ask, { startTime, endTime }, majorUserIds) => {
    const { total } = await ask(visitList, { ...all, startTime, endTime, majorUserIds, ...more })
    return Number(total)
  }
}

interface Parts { card: number, teams: number[], newest?: number, people: { userId: string, count: number }[] }
interface Page { config: object, read: (ask: Ask, query: StatQuery) => Promise<Parts>, behind: Behind }

function visits(dimension: string, visitType: string, field: 'totalVisit' | 'manyVisit' | 'specialVisit', behind: Behind): Page {
  return {
    config: { dimension },
    read: async (ask, query) => ({
      card: (await ask(dataVisit, query)).visitNumberDTO[field],
      teams: (await ask(getVisitTeamApi, { ...query, visitType })).teams.map(({ value }) => value!),
      newest: (await ask(getVisitTimeApi, { ...query, ...first, visitType })).content.at(-1)?.value ?? undefined,
      people: (await ask(getVisitUserApi, { ...query, visitType, teamId: '' })).ranks.map(({ userId, value }) => ({ userId, count: value! })),
    }),
    behind,
  }
}

function time(dimension: string, behind: Behind): Page {
  const band = { start: 30, end: 60, duration: '30-60分钟' }
  return {
    config: { dimension, intervals: [band] },
    read: async (ask, query) => ({
      card: (await ask(visitTimerStat, query))[0]!.visitNum,
      teams: (await ask(getTimeTeamApi, { ...query, ...band })).map(({ visitNum }) => visitNum),
      newest: (await ask(getTimeTimeApi, { ...query, ...band, ...first })).content.at(-1)?.visitNum,
      people: (await ask(getTimeUserApi, { ...query, ...band, teamId: '' })).map(({ userId, visitNum }) => ({ userId, count: visitNum })),
    }),
    behind,
  }
}

function intent(dimension: string, code: string): Page {
  const level = { intentLevel: 'B' }
  return {
    config: { dimension, intentLevels: ['B'] },
    read: async (ask, query) => ({
      card: (await ask(intentCard, query)).intentLevels[0]!.count,
      teams: (await ask(getIntentTeamApi, { ...query, ...level })).teams.map(({ count }) => count),
      newest: (await ask(getIntentTimeApi, { ...query, ...level, ...first })).content.at(-1)?.count,
      people: (await ask(getIntentUserApi, { ...query, ...level, teamId: '' })).consultants,
    }),
    behind: customersBehind(conditionOn(code, ['B'])),
  }
}

const pages: Record<string, Page> = {
  'customers with visits': visits('customer_num', '', 'totalVisit', customersBehind(conditionOn('visit_status', ['1', '2', '3', '4', '5']))),
  'customers with three or more visits': visits('customer_num', 'third_more', 'manyVisit', customersBehind(conditionOn('visit_status', ['3', '4', '5']))),
  'special visits': visits('visit_times', 'special', 'specialVisit', visitsBehind({ visitSpecial: '1' })),
  'visits of 30 to 60 minutes': time('visit', visitsBehind({ visitSpecial: '0', visitTimerMin: 30, visitTimerMax: 60 })),
  'customers with visits of 30 to 60 minutes': time('customer', customersBehind(conditionOn('duration_type', ['2']))),
  'intent levels set by consultants': intent('review', 'intent_level'),
  'intent levels set by the models': intent('ai', 'ai_intent_level'),
  'deals': {
    config: { dealStatus: [1] },
    read: async (ask, query) => ({
      card: (await ask(dealCard, query)).deals[0]!.count,
      teams: (await ask(getDealTeamApi, { ...query, dealStatus: [1] })).teams.map(({ count }) => count),
      newest: (await ask(getDealTimeApi, { ...query, ...first, dealStatus: [1] })).content.at(-1)?.count,
      people: (await ask(getDealUserApi, { ...query, dealStatus: [1], teamId: '' })).consultants,
    }),
    behind: customersBehind(conditionOn('deal_status', ['1'])),
  },
}

const sum = (numbers: number[]) => numbers.reduce((total, number) => total + number, 0)

it.each(Object.entries(pages))('%s: shows each user the same number on the card, its page and the list', async (_, { config, read, behind }) => {
  for (const [phone, consultantId] of [['13600002085', '101'], ['13600002104'], ['13600002109']]) {
    const ask = await asUser(phone)
    for (const span of spans) {
      const request = query(...span, config)
      const { card, teams, newest, people } = await read(ask, request)
      expect([sum(teams), newest, sum(people.map(({ count }) => count))]).toEqual([card, card, card])
      expect(await behind(ask, request, consultantId ? [consultantId] : [])).toBe(card)
      for (const { userId, count } of people)
        expect(await behind(ask, request, [userId])).toBe(count)
    }
  }
})

it('shows the same figures on a card, on its page and for the newest period', async () => {
  const ask = await asUser('13600002104')
  for (const span of spans) {
    const request = query(...span, { dimension: 'best' })
    const newest = async <Item>(series: Promise<{ content: Item[] }>) => (await series).content.at(-1)!
    const work = await ask(dataJobPerformance, request)
    expect(await newest(ask(getDisplayTimeApi, { ...request, ...first, rate: 'audio' }))).toMatchObject({ value: work.audioRate.rate })
    const { ranks } = await ask(getDisplayUserApi, { ...request, rate: 'dizev', teamId: '' })
    expect(ranks.map(({ value }) => value)).toEqual(work.userDizevRates.map(({ rate }) => rate))
    const { serviceScore, visitTimer } = await ask(workQualityStat, request)
    expect(await newest(ask(getQualityTimeApi, { ...request, ...first }))).toMatchObject({
      serviceScoreRate: serviceScore.statisticData,
      visiTimerRate: visitTimer.statisticData,
    })
    const learned = Math.abs((await ask(dataUsageData, request)).user.learn)
    const learning = { ...request, usageDataType: 'learning_times', teamId: '' }
    expect(await newest(ask(geUseTimeApi, { ...learning, ...first }))).toMatchObject({ value: learned })
    expect(sum((await ask(geUseUserApi, learning)).ranks.map(({ value }) => value!))).toBe(learned)

    for (const [card, { types, dimensions }, modelId] of [[cardStat, salesTalk, '801'], [needCardStat, demandTalk, '802']] as const) {
      const nothing = { teamId: '', teamObj: {}, userId: '', userName: '', dimensionId: '', dimensionName: '', speechId: '', speechName: '' }
      const talk = { ...request, ...nothing, modelId, modelName: '', visitType: 'all' }
      expect((await ask(types, talk))[0]).toEqual({ visitType: 'all', rate: (await ask(card, talk)).rate })
      const axes = (await ask(dimensions, talk)).map(({ dimensionList }) => dimensionList.map(({ dimensionId }) => dimensionId).join())
      expect(new Set(axes).size).toBe(1)
    }
  }
})

it('lists the consultants behind each row, with numbers that add up to the row', async () => {
  const ask = await asUser('13600002104')
  for (const span of spans) {
    const request = query(...span)
    const counted = (people: { num: number }[]) => sum(people.map(({ num }) => num))
    for (const dimension of ['all', 'effective', 'invalid', 'review']) {
      const { content: risks = [] } = await ask(riskStat, { ...request, ...all, dimension })
      expect((await ask(riskAllStat, { ...request, dimension })).num).toBe(counted(risks))
      for (const { speechId, num } of risks) {
        const people = await ask(getWarnCountUserApi, { ...request, dimension, speechId })
        const heard = await ask(speechDetailApi, { hitIdList: people.flatMap(({ hitIdList }) => hitIdList) })
        expect([counted(people), heard.flatMap(({ hitItemList }) => hitItemList).length]).toEqual([num, num])
      }
    }
    for (const dimension of ['effective', 'invalid']) {
      for (const { visitLabel, num } of await ask(visitStat, { ...request, dimension }))
        expect(counted(await ask(getSpecialCountUserApi, { ...request, dimension, visitLabel }))).toBe(num)
    }
    const { content: [word] = [] } = await ask(hotWordsStatList, { ...request, ...all, dimensionId: '' })
    expect(counted(await ask(getHotWordUserApi, { ...request, ...word!, dimensionId: '' }))).toBe(word!.num)

    const { content: [worst, ...better] = [] } = await ask(projectSaleStat, { ...request, ...all, visitType: 'first', sort: 'worst' })
    expect(worst!.rate).toBeLessThanOrEqual(better.at(-1)!.rate!)
    const tellers = await ask(getSellUserhApi, { ...request, speechId: better.at(-1)!.speechId, visitType: 'first', sort: 'best' })
    const rates = tellers.flatMap(({ rate }) => rate ?? [])
    expect(rates).toEqual([...rates].sort((a, b) => b - a))

    for (const { className } of (await ask(dataResistancePoint, request)).resistancePoints) {
      const { contents, more } = await ask(geAttentionListApi, { ...request, className, page: 1, pageSize: 1000 })
      expect([contents.length, more]).toEqual([(await ask(getAttantionTotaleApi, { ...request, className })).total, false])
    }
  }
})

it('loads earlier and later periods without a gap, from the first reception to today', async () => {
  const ask = await asUser('13600002104')
  const request = { ...query('week', '2026-11-30', '2026-12-06', { dimension: 'visit_times' }), ...first, visitType: '', size: 3 }
  const page = async (direction: 'left' | 'right', offset: number) => await ask(getVisitTimeApi, { ...request, direction, offset })
  const [newest, older, newer] = [await page('left', 0), await page('left', 3), await page('right', 0)]
  const mondays = [...older.content, ...newest.content, ...newer.content].map(({ startTime }) => startTime.slice(5, 10))
  expect(mondays).toEqual(['10-26', '11-02', '11-09', '11-16', '11-23', '11-30', '12-07', '12-14', '12-21'])
  expect(await page('right', 3)).toMatchObject({
    hasMore: false,
    offset: 5,
    content: [{ startTime: '2026-12-28 00:00:00' }, { startTime: '2027-01-04 00:00:00' }],
  })
  const whole = await ask(getVisitTimeApi, { ...request, ...query('total', '2023-01-01', '2027-01-04') })
  expect(whole).toMatchObject({ hasMore: false, content: [{ startTime: '2023-01-01 00:00:00' }] })
})
