import type { StatQuery } from '@/api/analytics'
import type { Condition } from '@/utils/conditions'
import { expect, it, vi } from 'vitest'
import { avgStat, cardStat, dataJobPerformance, dataResistancePoint, dataVisit, dealCard, demandStat, hotWordsStatList, intentCard, portraitInsightCard, projectSaleStat, reportUserStat, riskAllStat, riskStat, visitStat, visitTimerStat, workQualityStat, workQualityuserStat } from '@/api/analytics'
import { fetchServiceScoreCompareApi } from '@/api/assessmentMeeting'
import { detailApi } from '@/api/audio'
import { getCustomerList } from '@/api/customer'
import { cardDetailInfo, visitScoreCardInfo } from '@/api/customerCards'
import { editAudioApi } from '@/api/recording'
import { listApi } from '@/api/recordingList'
import { fetchCanBindAudiosApi, fetchVisitBindAudiosApi, fetchVisitCardDataApi, fetchVisitDetailApi, visitBatchAnalyze } from '@/api/visit'
import { boardVisit, visitList } from '@/api/visitList'
import { appUploadApi } from '@/api/visitManager'
import { fetchAddVisitApi } from '@/api/visitOrder'
import { asUser } from '../core/asUser'

// A year has just ended, and a month with it.
vi.hoisted(() => void vi.useFakeTimers({ toFake: ['Date'], now: new Date(2027, 0, 4, 15) }))

const chen = await asUser('13600002085')
const manager = await asUser('13600002104')

const all = { page: 1, size: 1000 }
const rowsOf = <Row>({ content = [] }: { content?: Row[] }) => content
const query = (first: string, last: string, config: object = {}): StatQuery => ({ dateType: 'day', startTime: `${first} 00:00:00`, endTime: `${last} 23:59:59`, config: JSON.stringify(config), customerParam: null })
const condition = (fieldCode: string, fieldFormat: Condition['fieldFormat'], values: Condition['values']): Condition => ({ fieldCode, filedCode: fieldCode, fieldName: '', fieldFormat, values })

for (const [first, last] of [['2026-11-24', '2026-12-03'], ['2026-12-21', '2027-01-03'], ['2026-12-31', '2026-12-31']] as const) {
  it(`counts from ${first} to ${last} what the lists behind the cards hold`, async () => {
    const asked = query(first, last)
    const { startTime, endTime } = asked
    const visitsBehind = async (more: object) => (await manager(visitList, { ...all, startTime, endTime, ...more })).total
    const customersOf = async (groupIds: string[], ...more: Condition[]) => {
      const { total } = await manager(getCustomerList, { page: 1, size: 1, groupId: '0', tempCondition: { groupIds, conditions: [condition('last_event_time', 5, [startTime, endTime]), ...more] } })
      return total
    }
    const customersBehind = (...more: Condition[]) => customersOf(['0'], ...more)

    const { visitNumberDTO: byVisit } = await manager(dataVisit, query(first, last, { dimension: 'visit_times' }))
    expect(byVisit).toMatchObject({ totalVisit: await visitsBehind({}), specialVisit: await visitsBehind({ visitSpecial: '1' }), firstVisit: await visitsBehind({ visitSpecial: '0', cusStatus: ['31'] }) })

    const { visitNumberDTO: byCustomer } = await manager(dataVisit, query(first, last, { dimension: 'customer_num' }))
    expect(byCustomer).toMatchObject({
      totalVisit: await customersBehind(),
      firstVisit: await customersBehind(condition('visit_status', 2, ['1'])),
      secondVisit: await customersBehind(condition('visit_status', 2, ['2'])),
      manyVisit: await customersBehind(condition('visit_status', 2, ['3', '4', '5'])),
    })

    const { intentLevels } = await manager(intentCard, asked)
    expect(intentLevels.map(({ count }) => count)).toEqual(await Promise.all([...'ABCDE'].map(level => customersBehind(condition('intent_level', 2, [level])))))
    const { deals } = await manager(dealCard, asked)
    expect(deals.map(({ count }) => count)).toEqual(await Promise.all(['1', '2', '3'].map(stage => customersBehind(condition('deal_status', 2, [stage])))))

    const bands = [[0, 30], [30, 60], [60, 120], [120, '']] as const
    const intervals = bands.map(([start, end]) => ({ start, end }))
    const byTime = await manager(visitTimerStat, query(first, last, { dimension: 'visit', intervals }))
    expect(byTime.map(({ visitNum }) => visitNum)).toEqual(await Promise.all(bands.map(([visitTimerMin, end]) => visitsBehind({ visitSpecial: '0', visitTimerMin, visitTimerMax: end || 1000 }))))
    const perCustomer = await manager(visitTimerStat, query(first, last, { dimension: 'customer', intervals }))
    expect(perCustomer.map(({ visitNum }) => visitNum)).toEqual(await Promise.all(['1', '2', '3', '4'].map(band => customersBehind(condition('duration_type', 2, [band])))))

    const school = condition('tag_purpose', 2, ['学区', '自住'])
    const filtered = await manager(dataVisit, { ...asked, customerParam: { groupId: 0, tempCondition: { groupIds: [0], conditions: [school as any] } } })
    expect(filtered.visitNumberDTO.totalVisit).toBe(await customersBehind(school))
    const reminded = await manager(dataVisit, { ...asked, customerParam: { groupId: '2', tempCondition: { groupIds: ['2'], conditions: [] } } })
    expect(reminded.visitNumberDTO.totalVisit).toBe(await customersOf(['2']))
  })
}

it('tells one rate, one score and one state of a visit, and one validity of a recording, wherever they stand', async () => {
  const [row] = rowsOf(await manager(visitList, { ...all, visitSpecial: '0', hasAudio: 'true', compRateMIN: 50, compRateMAX: 99 }))
  const { visit: { id, visitTime, compRate, serviceScore, warnCount } } = row!
  const detailOf = async () => (await manager(fetchVisitDetailApi, { id })).data
  const { visit, audios: [audio] = [] } = await detailOf()
  const { data } = await manager(fetchVisitCardDataApi, { visitId: id, cardId: '3', modelId: '', sceneId: '' })
  const alone = { ...query('', ''), startTime: visitTime, endTime: visitTime }
  const { customer: { id: customerId } } = await detailOf()
  const scored = { visitId: id, customerId } as Parameters<typeof cardDetailInfo>[0]
  expect(data).toMatchObject({ compRate })
  expect(Math.round((await manager(cardStat, { ...alone, modelId: '801' })).rate!)).toBe(compRate)
  expect(await manager(cardDetailInfo, { ...scored, type: 1 })).toMatchObject({ implementationData: compRate })
  expect(rowsOf(await manager(boardVisit, { ...all, startTime: visitTime, endTime: visitTime }))).toEqual([row])
  expect(await manager(visitScoreCardInfo, scored)).toMatchObject({ serviceScore: serviceScore / 100 })
  const { serviceScore: overall } = await manager(visitScoreCardInfo, { ...scored, visitId: '' })
  expect((await manager(fetchServiceScoreCompareApi, { ...scored, type: 2 } as unknown as Parameters<typeof fetchServiceScoreCompareApi>[0])).find(({ scoringType }) => scoringType === 3)).toMatchObject({ score: overall })
  expect(visit).toMatchObject({ serviceScore, analyzeStatus: row!.visit.analyzeStatus })
  expect((await manager(workQualityStat, alone)).serviceScore.statisticData).toBe(serviceScore / 100)
  expect((await manager(riskAllStat, { ...alone, dimension: 'all' })).num).toBe(warnCount)

  await manager(editAudioApi, { id: audio!.id, hasValid: '0', invalidReason: '声音模糊' } as Parameters<typeof editAudioApi>[0])
  await manager(visitBatchAnalyze, { ids: [id], modelIds: ['801'], analyzeType: 1, clearCategoryResult: true } as const)
  const { visit: running, audios = [] } = await detailOf()
  const [listed] = rowsOf(await manager(visitList, { ...all, startTime: visitTime, endTime: visitTime }))
  expect([running.analyzeStatus, listed!.visit.analyzeStatus]).toEqual([1, 1])
  const bindable = rowsOf(await manager(fetchCanBindAudiosApi, { ...all, startTime: audio!.startTime, endTime: audio!.startTime, excludeAudioIds: [] }))
  const everywhere = [audios[0]!, rowsOf(await manager(listApi, all)).find(({ id }) => id === audio!.id)!, await manager(detailApi, { id: audio!.id }), bindable[0]!]
  expect(everywhere.map(({ hasValid, status }) => ({ hasValid, status }))).toEqual(everywhere.map(() => ({ hasValid: 0, status: audio!.status })))
})

it('goes on counting after a new customer, a visit and a recording', async () => {
  const today = query('2027-01-04', '2027-01-04')
  const cards = [dataVisit, avgStat, intentCard, dealCard, portraitInsightCard, dataResistancePoint, dataJobPerformance, workQualityStat, workQualityuserStat, visitStat]
  const figures = async () => (await manager(dataVisit, today)).visitNumberDTO.totalVisit
  const score = async () => (await manager(workQualityStat, today)).serviceScore.statisticData
  const [before, scoreBefore] = [await figures(), await score()]

  const visitTime = '2027-01-04 14:00:00'
  const { data: visitId } = await chen(fetchAddVisitApi, { phone: '13912345678', name: '新客户', userId: '101', minorUserIds: [], visitTime, visitCount: 1 } as Parameters<typeof fetchAddVisitApi>[0])
  expect([await figures(), await score()]).toEqual([before + 1, scoreBefore])
  await chen(appUploadApi, { recordTime: visitTime, duration: 600000, fileUrl: '/files/speech.mp3?phone', fileId: '', uploadId: '', previewUrl: '' })
  const [phoneRecording] = rowsOf(await chen(fetchCanBindAudiosApi, { ...all, startTime: visitTime, endTime: visitTime, excludeAudioIds: [] }))
  await chen(fetchVisitBindAudiosApi, { visitId, audioIds: [phoneRecording!.id, '2001'], modelIds: ['801', '803'] })

  for (const card of cards)
    await manager(card as typeof dataVisit, today)
  for (const ranking of [riskStat, projectSaleStat, demandStat, hotWordsStatList])
    await manager(ranking as typeof riskStat, { ...today, size: 10, dimension: 'all', visitType: 'first', dimensionId: '' } as Parameters<typeof riskStat>[0])
  expect(await manager(reportUserStat)).toMatchObject({ business: {} })
  const [row] = rowsOf(await manager(visitList, { ...all, startTime: visitTime, endTime: visitTime }))
  expect(row).toMatchObject({ customer: { name: '新客户' }, visit: { audioCount: 2 } })
  expect(row!.visit.compRate).toBeGreaterThan(50)
  expect(rowsOf(await manager(getCustomerList, { page: 1, size: 10, groupId: '1', key: '新客户' }))[0]).toMatchObject({ serviceScore: row!.visit.serviceScore / 100 })
})
