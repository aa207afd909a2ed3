import type { CockpitCard, IntentCustomer } from '@/api/cockpit'
import { expect, it } from 'vitest'
import { avgStat, dataUsageData, intentCard, riskAllStat } from '@/api/analytics'
import { analysisCheck, speechDetail } from '@/api/audio'
import {
  cardAvaliable,
  essayContributeStat,
  essayContributeStatByTeam,
  essayContributeStatByUser,
  essayContributeStatDetail,
  essayLearnStat,
  essayLearnStatByTeam,
  essayLearnStatByUser,
  intentMarkIntent,
  intentPageByCus,
  intentStatByCus,
  intentStatByTeam,
  intentStatByUser,
  riskDimensionL,
  riskSpeechL,
  riskStatByTeam,
  riskStatByUser,
  riskStatDetail,
  saleModelStatByEstate,
  saleModelStatByUser,
  serveStat,
  teamRank,
  userRank,
} from '@/api/cockpit'
import { currentList } from '@/api/model'
import { periodOfDays } from '@/utils/day'
import { statQuery } from '../analytics/testQueries'
import { asUser } from '../core/asUser'

const manager = await asUser('13600002104')

const period = (first: string, last: string, ...teamIds: string[]) => ({ ...periodOfDays([first, last]), teamIds })
const wholeMonth = period('2026-12-01', '2026-12-31')
const everybody = { page: 1, size: 1000, intent: 'all', intentLevelAi: 'A' }
const sum = (numbers: number[]) => numbers.reduce((total, number) => total + number, 0)
const teamId = (await manager(teamRank, wholeMonth)).team[0]!.teamId

const queries = [
  ['a month', wholeMonth],
  ['a week across the turn of the year', period('2026-12-29', '2027-01-04')],
  ['one team', period('2026-12-01', '2026-12-31', teamId)],
  ['a day without visits', period('2026-01-01', '2026-01-01')],
] as const

it.each(queries)('counts as many customers with high intent as the lists show: %s', async (_, query) => {
  const listed = async (more: object = {}) => (await manager(intentPageByCus, { ...query, ...everybody, ...more })).content ?? []
  const countIn = (state: number, customers: IntentCustomer[]) => customers.filter(({ inviteStatus }) => inviteStatus === state).length

  const { current } = await manager(intentStatByCus, query)
  expect((await listed()).length).toBe(current)
  if (!query.teamIds.length)
    expect((await manager(intentCard, statQuery(query, { dimension: 'ai', intentLevels: ['A'] }))).intentLevels[0]!.count).toBe(current)
  for (const team of await manager(intentStatByTeam, query)) {
    const people = await manager(intentStatByUser, { ...query, targetTeamIds: [team.teamId] })
    expect(sum(people.map(({ highIntentTotal }) => highIntentTotal))).toBeGreaterThanOrEqual(team.highIntentTotal)
    for (const { userId, highIntentTotal, inviteTotal, visitedTotal, unInviteTotal } of people) {
      const customers = await listed({ targetUserIds: [userId] })
      const inStates = [1, 2, 0].map(state => countIn(state, customers))
      expect([highIntentTotal, inviteTotal, visitedTotal, unInviteTotal]).toEqual([customers.length, ...inStates])
    }
  }
})

it.each(queries)('counts as many risks as the lists show: %s', async (_, query) => {
  const { user, hitCount } = await manager(riskStatByUser, query)
  if (!query.teamIds.length)
    expect((await manager(riskAllStat, { ...statQuery(query), dimension: 'all' })).num).toBe(hitCount)
  expect(sum(user.map(({ validRisk, review }) => validRisk + review))).toBe(hitCount)
  const { team } = await manager(riskStatByTeam, query)
  for (const { teamId, validRisk, review } of team) {
    const { user } = await manager(riskStatByUser, { ...query, targetTeamIds: [teamId] })
    expect([sum(user.map(({ validRisk }) => validRisk)), sum(user.map(({ review }) => review))]).toEqual([validRisk, review])
  }
  for (const { userId, validRisk, review } of user) {
    const { detail } = await manager(riskStatDetail, { ...query, targetUserIds: [userId] })
    expect([1, -1].map(verdict => detail.filter(({ checkStatus }) => checkStatus === verdict).length)).toEqual([validRisk, review])
  }
})

it('filters risks by dimension and talk point, and the figures add up to the total', async () => {
  const countOf = async (more: object) => (await manager(riskStatByUser, { ...wholeMonth, ...more })).hitCount
  const dimensions = await manager(riskDimensionL)
  const counts = await Promise.all(dimensions.map(async ({ dimensionId }) => {
    const speeches = await manager(riskSpeechL, { dimensionId })
    const count = await countOf({ dimensionId })
    expect(sum(await Promise.all(speeches.map(({ speechId }) => countOf({ dimensionId, speechId }))))).toBe(count)
    return count
  }))
  expect(sum(counts)).toBe(await countOf({}))
})

it('shows reception times of consultants and teams that add up to the total', async () => {
  const { serveTotal, avgServeTotal } = await manager(serveStat, wholeMonth)
  const { avgVisitTimer } = await manager(avgStat, statQuery(wholeMonth, { dimension: 'visit' }))
  expect(avgServeTotal).toBeCloseTo(avgVisitTimer! / 60, 1)
  for (const rows of [(await manager(userRank, wholeMonth)).user, (await manager(teamRank, wholeMonth)).team]) {
    const times = rows.map(({ serveTotal }) => serveTotal)
    expect(times).toEqual([...times].sort((a, b) => b - a))
    // Each value is rounded, so their sum may differ a little from the total.
    expect(Math.abs(sum(times) - serveTotal)).toBeLessThan(0.05 * (times.length + 1))
  }
})

it('counts as many essays and studies as the detail pages show, with and without a filter', async () => {
  const quarter = period('2026-10-01', '2026-12-31')
  const [model] = await manager(currentList, { modelCategoryList: ['1', '2'], enable: true })
  const narrowed = { modelCategory: '1', modelId: model!.id, dimensionId: model!.dimensionList[1]!.id }
  const totals = await Promise.all([{}, narrowed].map(async (about) => {
    const query = { ...quarter, ...about }
    const { contributeTotal, acceptTotal } = await manager(essayContributeStat, query)
    const users = (await manager(essayContributeStatByUser, query)).detail
    for (const rows of [users, (await manager(essayContributeStatByTeam, query)).detail]) {
      expect(sum(rows.map(({ contributeCount }) => contributeCount))).toBe(contributeTotal)
      expect(sum(rows.map(({ acceptCount }) => acceptCount))).toBe(acceptTotal)
    }
    const { learnTotal } = await manager(essayLearnStat, query)
    for (const { detail } of [await manager(essayLearnStatByUser, query), await manager(essayLearnStatByTeam, query)])
      expect(sum(detail.map(({ learnCount }) => learnCount))).toBe(learnTotal)
    for (const { userId, contributeCount, speechCount } of users) {
      const { detail } = await manager(essayContributeStatDetail, { ...query, targetUserIds: [userId] })
      expect([sum(detail.map(({ contributeTotal }) => contributeTotal)), detail.length]).toEqual([contributeCount, speechCount])
    }
    return [contributeTotal, learnTotal]
  }))
  expect(totals[1]!.every((total, at) => total > 0 && total < totals[0]![at]!)).toBe(true)
  expect(Math.abs((await manager(dataUsageData, statQuery(quarter))).user.learn)).toBe(totals[0]![1])
})

it('shows no rate for consultants without receptions, and lists them last', async () => {
  const model = { modelId: '801', modelCategory: '1' }
  const { user } = await manager(saleModelStatByUser, { ...period('2027-01-03', '2027-01-03'), ...model })
  const rates = user.map(({ execRate }) => execRate)
  expect(rates).toContain(null)
  expect(rates[0]).toBeGreaterThan(0)
  expect(rates).toEqual(rates.toSorted((a, b) => (b ?? -1) - (a ?? -1)))
  expect(await manager(saleModelStatByEstate, { ...period('2026-01-01', '2026-01-01'), ...model })).toMatchObject({ execRate: null })
})

it('removes a customer from high intent everywhere, and still finds the recordings in which the others were invited', async () => {
  const listed = async () => (await manager(intentPageByCus, { ...wholeMonth, ...everybody })).content!
  const [doubted] = await listed()
  const before = (await manager(intentStatByCus, wholeMonth)).current
  await manager(intentMarkIntent, { customerId: doubted!.cusId, reason: '无预算' })
  expect((await manager(intentStatByCus, wholeMonth)).current).toBe(before - 1)
  const others = await listed()
  expect(others.map(({ cusId }) => cusId)).not.toContain(doubted!.cusId)

  const { invitedDetails } = others.find(({ inviteStatus }) => inviteStatus === 1)!
  const heard = await manager(speechDetail, {
    fileIdList: invitedDetails.map(({ fileId }) => fileId.id),
    speechIdList: invitedDetails.map(({ speechId }) => speechId),
  })
  expect(heard.flatMap(({ hitItemList = [] }) => hitItemList).every(({ speechName }) => ['邀约样板间', '预约复访'].includes(speechName))).toBe(true)
})

it('no longer counts a risk that was marked as invalid, but still lists it', async () => {
  const cards: CockpitCard[] = Object.values(await manager(cardAvaliable)).flat()
  const { modelId: speechId } = cards.find(({ cardCode, modelId }) => cardCode === 'riskCard' && modelId)!
  const query = { ...wholeMonth, speechId }
  const [{ hitCount }, { detail }] = [await manager(riskStatByUser, query), await manager(riskStatDetail, query)]
  const { hitId } = detail[0]!
  await manager(analysisCheck, { id: hitId, modelId: '', checkStatus: 0 })
  expect((await manager(riskStatByUser, query)).hitCount).toBe(hitCount - 1)
  expect((await manager(riskStatDetail, query)).detail.find(hit => hit.hitId === hitId)).toMatchObject({ checkStatus: 0 })
})
