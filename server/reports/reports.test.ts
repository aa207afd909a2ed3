import type { ModelApproval } from '../models/modelApprovals'
import { describe, expect, it, onTestFinished, vi } from 'vitest'
import { ruleMap, ruleMapPost } from '@/api/model'
import { modelApprovalAgree, modelApprovalReject, modelModelApproval } from '@/api/modelApproval'
import * as report from '@/api/report'
import { fetchVisitSpecialApi } from '@/api/visit'
import * as weekly from '@/api/weekly'
import { toTime } from '@/utils/date'
import { coverage } from '../analytics/measures'
import { assistants } from '../chat/accounts'
import { cardsFor } from '../chat/notify'
import { asUser } from '../core/asUser'
import { modelApprovals } from '../models/modelApprovals'
import { isRecorded, visitOf } from '../visits/visits'
import { compare, weekIn } from './reportFigures'
import { weeklyReportOf } from './weeklyReports'

const [chen, zhou, manager, admin] = ['13600002085', '13600002102', '13600002104', '13600002109']
const first = { page: 1, size: 10 }
const unsettled = { visitSpecial: 0, hasAudio: false } as const

/** The last card that an assistant has sent to a person, with the page that its button opens. */
function lastCard(personId: string, assistant = assistants.report, title = '') {
  const { title: cardTitle, footer: [{ target }] } = cardsFor(personId, assistant).findLast(card => card.title.includes(title))
  return { title: cardTitle as string, url: target.url as string, p: target.p as Record<string, string> }
}

describe('the daily report', () => {
  const { reportId } = lastCard('101').p as { reportId: string }

  it('is visible only to its consultant, and its figures match the lists', async () => {
    const me = await asUser(chen)
    const { visitDetailInfos: visits, ...figures } = (await me(report.getReportDetail, { reportId }))!
    expect(figures.firstVisitCount + figures.twoVisitCount).toBe(visits.length)
    expect(figures.noDealVisitCount).toBe((await me(report.reportPage, { ...first, ...unsettled, reportId })).total)
    const listed = (await me(report.reportToVisit, { reportId, type: '2' }))!
    expect(listed.map(({ visit }) => visit.id)).toEqual(visits.map(({ visitInfo }) => visitInfo.id))

    const heard = visits.find(({ visitInfo }) => visitInfo.audioCount)!
    const points = await me(report.marketingVisit, { visitId: heard.visitInfo.id })
    const told = points.visitDemands!.filter(({ hasSelected }) => hasSelected)
    expect(points.demandRate).toBe(heard.exInfo.speech!.rate)
    expect(Math.round(told.length / points.visitDemands!.length * 100)).toBe(points.demandRate)

    for (const phone of [zhou, manager])
      await expect((await asUser(phone))(report.getReportDetail, { reportId })).rejects.toMatchObject({ msg: '没有查看该日报的权限' })
  })

  it('leaves a visit out of a rate that none of its models measures', async () => {
    const me = await asUser(chen)
    const detail = async () => (await me(report.getReportDetail, { reportId }))!
    const heard = (await detail()).visitDetailInfos.flatMap(({ visitInfo }) => visitInfo.audioCount ? visitOf(visitInfo.id)! : [])
    for (const visit of heard) {
      const { modelIds } = visit
      onTestFinished(() => void (visit.modelIds = modelIds))
      visit.modelIds = ['802']
    }
    expect((await detail()).speech).toEqual({ rate: 0, hasAbnormal: false })
  })

  it('is done when every visit is explained and approved', async () => {
    const me = await asUser(chen)
    const special = { visitSpecial: true, visitType: '1', visitLabel: 'get_information', specialReason: '拿资料' }
    const entry = async () => (await me(report.getReportFinishInfo, { reportId }))!.find(entry => entry.reportId === reportId)!
    for (const { visitInfo: { id: visitId }, exInfo } of (await me(report.getReportDetail, { reportId }))!.visitDetailInfos) {
      expect((await entry()).ifDeal).toBe(false)
      if (!exInfo.bindAudioCount)
        await me(fetchVisitSpecialApi, { visitId, ...special } as never)
      await me(report.approveToVisit, { visitId, reportId })
    }
    expect((await entry()).ifDeal).toBe(true)
    expect(await me(report.reportNoAssist, { reportId })).toBe(0)
  })
})

describe('the weekly report', () => {
  const { reportId } = lastCard('104', assistants.report, '项目周报').p as { reportId: string }

  it('opens without a login, shows figures that match the lists, and hides phone numbers', async () => {
    const anyone = await asUser()
    const visits = await anyone(weekly.getVisitinfoCardApi, { reportId })
    const special = await anyone(weekly.getVisitCardListApi, { reportId, ...first })
    const unbound = await anyone(weekly.getAudioCardListApi, { reportId, ...first })
    expect([special.total, unbound.total]).toEqual([visits.unbindAudioCountIsSpecial, visits.unbindAudioCount])
    expect(visits.bindAudioCount + visits.unbindAudioCount + visits.unbindAudioCountIsSpecial).toBe(visits.allVisitCount)
    for (const { customer } of unbound.content!)
      expect(customer.phone).toMatch(/^\d{3}\*{4}\d{4}$/)

    const { speechInfos, lowSpeechName } = await anyone(weekly.getSpeechSecondCardApi, { reportId })
    const { lowSpeechInfos } = await anyone(weekly.getSpeechThirdCardApi, { reportId })
    const weakest = speechInfos!.slice(0, 3).map(({ speechName, speechRate }) => [speechName, speechRate])
    expect(lowSpeechInfos!.map(({ speechName, rate }) => [speechName, rate])).toEqual(weakest)
    expect(lowSpeechName).toBe(lowSpeechInfos![0]!.speechName)
    await expect(anyone(weekly.getNameApi, { reportId: '501' })).rejects.toMatchObject({ msg: '该周报不存在' })
  })

  it('shows the same number of recorded visits on each card, even after a visit is marked as special', async () => {
    const me = await asUser(manager)
    const { id: visitId } = weekIn(weeklyReportOf(reportId)!, 'first').now.visits.find(isRecorded)!
    await me(fetchVisitSpecialApi, { visitId, visitSpecial: true, visitType: '1', visitLabel: 'other', specialReason: '同行' } as never)
    const { firstBindAudioVisitCount } = await me(weekly.getAudioCardInfoApi, { reportId })
    expect(await me(weekly.getSpeechFirstCardApi, { reportId })).toMatchObject({ firstBindAudioVisitCount })
  })

  it('does not show a fall for a week without visits', () => {
    const week = weekIn(weeklyReportOf(reportId)!)
    expect(compare({ ...week, now: { ...week.now, visits: [] } }, coverage.audio)).toEqual({ rate: 0, change: 0, isUp: true })
  })

  it('sends consultants the tasks that their manager gives them', async () => {
    const me = await asUser(manager)
    const { content } = await me(weekly.getAudioCardListApi, { reportId, ...first })
    const visitId = content![0]!.visit.id
    expect(await me(weekly.audioPushApi, { reportId, visitId })).toMatchObject({ code: '0' })
    const teach = (...userIds: string[]) => me(weekly.studyJobApi, { reportId, speechId: '921', detailList: userIds.map(userId => ({ userId, speechRate: 40 })) })
    const left = '113'
    expect(await teach(left, '102')).toMatchObject({ code: '0' })
    expect(lastCard('102')).toMatchObject({ title: '话术学习任务', url: '/plapp-aicard/essay/essayStudy' })
    expect(await teach('111')).toMatchObject({ msg: '销售顾问不在该项目中' })
  })

  it('can be interpreted by only one person, and is sent to the managers only once', async () => {
    const { reportId } = lastCard('109', assistants.report, '周报待解读').p as { reportId: string }
    const [reader, other] = [await asUser(admin), await asUser(manager)]
    const remark = { reportId, reportType: 1, remark: '周末到访集中' }
    expect(await reader(weekly.pushReportApi, { reportId, hasImmediatelyPush: true })).toMatchObject({ msg: '请至少填写一条解读' })
    expect(await reader(weekly.saveInterpretApi, remark)).toMatchObject({ code: '0' })
    expect(await other(weekly.saveInterpretApi, remark)).toMatchObject({ msg: '周报正在由其他人解读' })
    expect(await reader(weekly.pushReportApi, { reportId, hasImmediatelyPush: true })).toMatchObject({ code: '0' })
    expect(await reader(weekly.pushReportApi, { reportId, hasImmediatelyPush: true })).toMatchObject({ msg: '周报已推送' })
    await expect.poll(() => lastCard('104').p.reportId).toBe(reportId)
  })

  it('asks the user for preferences only the first time', async () => {
    const me = await asUser(manager)
    expect(await me(weekly.getPerferApi)).toMatchObject({ ifFirst: true })
    expect(await me(weekly.getPerferApi)).toMatchObject({ ifFirst: false })
    await me(weekly.perferApi, { configKey: ['audioCover'] })
    expect(await me(weekly.getPerferApi)).toMatchObject({ select: ['audioCover'] })
    expect(await me(weekly.perferApi, { configKey: [] })).not.toMatchObject({ code: '0' })
  })
})

it.each<[ModelApproval['state'], typeof modelApprovalAgree, string]>([
  ['rejected', modelApprovalReject, '包上名校'],
  ['accepted', modelApprovalAgree, '一定能上'],
])('changes the words of a risk only after an administrator has approved the change: %s', async (state, decide, word) => {
  const [me, approver] = [await asUser(manager), await asUser(admin)]
  const risk = { speechId: '975', hasLabel: 0 }
  const words = async () => (await me(ruleMap, risk)).data!.positiveRuleMapList!.map(({ ruleName }) => ruleName)
  const before = await words()
  const change = { ...risk, positiveRuleMapList: [{ ruleName: word, ruleValue: word }], negativeRuleMapList: [] }
  expect(await me(ruleMapPost, change)).toMatchObject({ code: '0' })
  expect(await me(ruleMapPost, change)).toMatchObject({ msg: '模型正在审批中' })

  const { url, p } = lastCard('109', assistants.reception)
  expect(url).toBe('/plapp-aicard/messagepage/templateApprove')
  const approval = p as { modelApprovalId: string }
  expect((await approver(modelModelApproval, approval))!.operateContents).toEqual([
    { operateContent: `承诺学区：新增提示词“${word}”` },
    { operateContent: `承诺学区：删除提示词“${before.join()}”` },
  ])
  expect(await me(decide, approval)).toMatchObject({ msg: '没有审批的权限' })
  expect(await words()).toEqual(before)
  expect(await approver(decide, approval)).toMatchObject({ code: '0' })
  expect(modelApprovals.at(-1)!.state).toBe(state)
  expect(await words()).toEqual(state === 'accepted' ? [word] : before)
})

it('sends the daily and weekly reports when a day or week ends while the back end runs', async () => {
  vi.useFakeTimers({ toFake: ['Date', 'setTimeout'], now: toTime('2027-01-10 22:00') })
  vi.resetModules()
  const { cardsFor } = await import('../chat/notify')
  await import('./reportCards')
  const before = cardsFor('104', assistants.report).length
  vi.advanceTimersByTime(3 * 3600000)
  const titles = cardsFor('104', assistants.report).slice(before).map(({ title }) => title)
  vi.useRealTimers()
  expect(new Set(titles)).toEqual(new Set(['项目周报', '管理层日报']))
})
