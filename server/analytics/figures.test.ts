import type { StatQuery } from '@/api/analytics'
import type { Condition } from '@/utils/conditions'
import type { DayRange } from '@/utils/day'
import { expect, it, vi } from 'vitest'
import {
  avgStat,
  cardStat,
  dataJobPerformance,
  dataResistancePoint,
  dataVisit,
  dealCard,
  demandStat,
  hotWordsStatList,
  intentCard,
  portraitInsightCard,
  projectSaleStat,
  reportUserStat,
  riskAllStat,
  riskStat,
  visitStat,
  visitTimerStat,
  workQualityStat,
  workQualityuserStat,
} from '@/api/analytics'
import { fetchServiceScoreCompareApi } from '@/api/assessmentMeeting'
import { appUploadApi, detailApi } from '@/api/audio'
import { getCustomerList } from '@/api/customer'
import { cardDetailInfo, visitScoreCardInfo } from '@/api/customerCards'
import { editAudioApi } from '@/api/recording'
import { listApi } from '@/api/recordingList'
import { fetchCanBindAudiosApi, fetchVisitBindAudiosApi, fetchVisitCardDataApi, fetchVisitDetailApi, visitBatchAnalyze } from '@/api/visit'
import { boardVisit, visitList } from '@/api/visitList'
import { fetchAddVisitApi } from '@/api/visitOrder'
import { toTime } from '@/utils/date'
import { periodOfDays } from '@/utils/day'
import { asUser } from '../core/asUser'
import { conditionOn } from '../customers/customerFields'
import { growth } from './measures'
import { countListedCustomers, statQuery } from './testQueries'

const chen = await asUser('13600002085')
const manager = await asUser('13600002104')

const all = { page: 1, size: 1000 }
const rowsOf = <Row>({ content = [] }: { content?: Row[] }) => content
const query = (first: string, last: string, config?: object) => statQuery(periodOfDays([first, last]), config)

for (const [first, last] of [['2026-11-24', '2026-12-03'], ['2026-12-21', '2027-01-03'], ['2026-12-31', '2026-12-31']] as const) {
  it(`shows the same numbers on cards and in the lists behind them from ${first} to ${last}`, async () => {
    const request = query(first, last)
    const { startTime, endTime } = request
    const visitsBehind = async (more: object) => (await manager(visitList, { ...all, startTime, endTime, ...more })).total
    const inPeriod = conditionOn('last_event_time', [startTime, endTime])
    const customersBehind = (...more: Condition[]) => countListedCustomers(manager, [inPeriod, ...more])
    const customersBy = (field: string, values: string[]) => Promise.all(values.map(value => customersBehind(conditionOn(field, [value]))))

    const { visitNumberDTO: byVisit } = await manager(dataVisit, query(first, last, { dimension: 'visit_times' }))
    expect(byVisit).toMatchObject({
      totalVisit: await visitsBehind({}),
      specialVisit: await visitsBehind({ visitSpecial: '1' }),
      firstVisit: await visitsBehind({ visitSpecial: '0', cusStatus: ['31'] }),
    })

    const { visitNumberDTO: byCustomer } = await manager(dataVisit, query(first, last, { dimension: 'customer_num' }))
    expect(byCustomer).toMatchObject({
      totalVisit: await customersBehind(),
      firstVisit: await customersBehind(conditionOn('visit_status', ['1'])),
      secondVisit: await customersBehind(conditionOn('visit_status', ['2'])),
      manyVisit: await customersBehind(conditionOn('visit_status', ['3', '4', '5'])),
    })

    const { intentLevels } = await manager(intentCard, request)
    expect(intentLevels.map(({ count }) => count)).toEqual(await customersBy('intent_level', [...'ABCDE']))
    const { deals } = await manager(dealCard, request)
    expect(deals.map(({ count }) => count)).toEqual(await customersBy('deal_status', ['1', '2', '3']))

    const bands = [[0, 30], [30, 60], [60, 120], [120, '']] as const
    const intervals = bands.map(([start, end]) => ({ start, end }))
    const byTime = await manager(visitTimerStat, query(first, last, { dimension: 'visit', intervals }))
    const lasting = bands.map(([visitTimerMin, end]) => visitsBehind({ visitSpecial: '0', visitTimerMin, visitTimerMax: end || 1000 }))
    expect(byTime.map(({ visitNum }) => visitNum)).toEqual(await Promise.all(lasting))
    const perCustomer = await manager(visitTimerStat, query(first, last, { dimension: 'customer', intervals }))
    expect(perCustomer.map(({ visitNum }) => visitNum)).toEqual(await customersBy('duration_type', ['1', '2', '3', '4']))

    const chosen = async (groupIds: string[], conditions: Condition[]) => {
      const customerParam = { tempCondition: { groupIds, conditions } } as StatQuery['customerParam']
      return (await manager(dataVisit, { ...request, customerParam })).visitNumberDTO.totalVisit
    }
    const school = conditionOn('tag_purpose', ['学区', '自住'])
    expect(await chosen(['0'], [school])).toBe(await customersBehind(school))
    expect(await chosen(['2'], [])).toBe(await countListedCustomers(manager, [inPeriod], ['2']))
  })
}

it('shows the same scores and states of a visit and its recordings on every page', async () => {
  const [row] = rowsOf(await manager(visitList, { ...all, visitSpecial: '0', hasAudio: 'true', compRateMIN: 50, compRateMAX: 99 }))
  const { visit: { id, visitTime, compRate, serviceScore, warnCount } } = row!
  const detailOf = async () => (await manager(fetchVisitDetailApi, { id })).data
  const { visit, audios: [audio] = [] } = await detailOf()
  const { data } = await manager(fetchVisitCardDataApi, { visitId: id, cardId: '3', modelId: '', sceneId: '' })
  const alone = { ...query('', ''), startTime: visitTime, endTime: visitTime }
  const { customer: { id: customerId } } = await detailOf()
  const scored = { visitId: id, customerId } as Parameters<typeof cardDetailInfo>[0]
  const compared = { ...scored, type: 2 } as unknown as Parameters<typeof fetchServiceScoreCompareApi>[0]
  expect(data).toMatchObject({ compRate })
  expect(Math.round((await manager(cardStat, { ...alone, modelId: '801' })).rate!)).toBe(compRate)
  expect(await manager(cardDetailInfo, { ...scored, type: 1 })).toMatchObject({ implementationData: compRate })
  expect(rowsOf(await manager(boardVisit, { ...all, startTime: visitTime, endTime: visitTime }))).toEqual([row])
  expect(await manager(visitScoreCardInfo, scored)).toMatchObject({ serviceScore: serviceScore / 100 })
  const { serviceScore: overall } = await manager(visitScoreCardInfo, { ...scored, visitId: '' })
  expect(await manager(fetchServiceScoreCompareApi, compared)).toContainEqual(expect.objectContaining({ scoringType: 3, score: overall }))
  expect(visit).toMatchObject({ serviceScore, analyzeStatus: row!.visit.analyzeStatus })
  expect((await manager(workQualityStat, alone)).serviceScore.statisticData).toBe(serviceScore / 100)
  expect((await manager(riskAllStat, { ...alone, dimension: 'all' })).num).toBe(warnCount)

  await manager(editAudioApi, { id: audio!.id, hasValid: '0', invalidReason: '声音模糊' } as Parameters<typeof editAudioApi>[0])
  await manager(visitBatchAnalyze, { ids: [id], modelIds: ['801'], analyzeType: 1, clearCategoryResult: true } as const)
  const { visit: running, audios = [] } = await detailOf()
  const [listed] = rowsOf(await manager(visitList, { ...all, startTime: visitTime, endTime: visitTime }))
  expect([running.analyzeStatus, listed!.visit.analyzeStatus]).toEqual([1, 1])
  const atThatTime = { startTime: audio!.startTime, endTime: audio!.startTime }
  const everywhere = [
    audios[0],
    rowsOf(await manager(listApi, all)).find(({ id }) => id === audio!.id),
    await manager(detailApi, { id: audio!.id }),
    rowsOf(await manager(fetchCanBindAudiosApi, { ...all, ...atThatTime, excludeAudioIds: [] }))[0],
  ]
  for (const shown of everywhere)
    expect(shown).toMatchObject({ hasValid: 0, status: audio!.status })
})

it('updates the figures after a new customer, visit and recording', async () => {
  const today = query('2027-01-04', '2027-01-04')
  const customerCards = [intentCard, dealCard, portraitInsightCard, dataResistancePoint]
  const workCards = [dataVisit, avgStat, dataJobPerformance, workQualityStat, workQualityuserStat, visitStat]
  const figures = async () => (await manager(dataVisit, today)).visitNumberDTO.totalVisit
  const score = async () => (await manager(workQualityStat, today)).serviceScore.statisticData
  const [before, scoreBefore] = [await figures(), await score()]

  const visitTime = '2027-01-04 14:00:00'
  const order = { phone: '13912345678', name: '新客户', userId: '101', minorUserIds: [], visitTime, visitCount: 1 }
  const visitId = await chen(fetchAddVisitApi, order as Parameters<typeof fetchAddVisitApi>[0])
  expect([await figures(), await score()]).toEqual([before + 1, scoreBefore])
  const upload = { fileUrl: '/files/speech.mp3?phone', fileId: '', uploadId: '', previewUrl: '' }
  await chen(appUploadApi, { recordTime: visitTime, duration: 600000, ...upload })
  const atThatTime = { startTime: visitTime, endTime: visitTime }
  const [phoneRecording] = rowsOf(await chen(fetchCanBindAudiosApi, { ...all, ...atThatTime, excludeAudioIds: [] }))
  for (const id of [phoneRecording!.id, '2001'])
    await chen(fetchVisitBindAudiosApi, { visitId, audioIds: [id], modelIds: ['801', '803'] })
  const { visit, audios = [] } = (await chen(fetchVisitDetailApi, { id: visitId })).data
  expect(visit.visitTimer).toBe(audios.reduce((sum, { duration }) => sum + Number(duration), 0))

  for (const card of [...customerCards, ...workCards])
    await manager(card as typeof dataVisit, today)
  const ranked = { ...today, size: 10, dimension: 'all', visitType: 'first', dimensionId: '' }
  for (const ranking of [riskStat, projectSaleStat, demandStat, hotWordsStatList])
    await manager(ranking as typeof riskStat, ranked)
  expect(await manager(reportUserStat)).toMatchObject({ business: {} })
  const [row] = rowsOf(await manager(visitList, { ...all, ...atThatTime }))
  expect(row).toMatchObject({ customer: { name: '新客户' }, visit: { audioCount: 2 } })
  expect(row!.visit.compRate).toBeGreaterThan(50)
  const [listed] = rowsOf(await manager(getCustomerList, { page: 1, size: 10, groupId: '1', key: '新客户' }))
  expect(listed).toMatchObject({ serviceScore: row!.visit.serviceScore / 100 })
})

it.each<[string, DayRange, DayRange]>([
  ['week', ['2026-12-28', '2026-12-30'], ['2026-12-21', '2026-12-23']],
  ['month', ['2026-12-01', '2026-12-10'], ['2026-11-01', '2026-11-10']],
])('compares an unfinished %s with the same days of the previous period', async (dateType, now, former) => {
  const figures = async (days: DayRange) => (await manager(dataVisit, statQuery(periodOfDays(days), {}, dateType))).visitNumberDTO
  const { totalVisit, totalVisitMoM } = await figures(now)
  expect(totalVisitMoM).toBe(growth(totalVisit, (await figures(former)).totalVisit))
})

it('does not show a fall at the start of a month without visits', async () => {
  vi.useFakeTimers({ toFake: ['Date'], now: toTime('2027-02-02 10:00') })
  const { business, saleManager } = (await chen(reportUserStat))!
  expect(business!.visit).toMatchObject({ visitTotal: 0, againRate: 0, againTrend: 'gt' })
  expect(saleManager!.saleRate).toMatchObject({ rate: 0, yoyRate: 0, trend: 'gt' })
})
