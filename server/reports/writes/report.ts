import type { Ask } from '../../core/asUser'
import { ruleMapPost } from '@/api/model'
import { modelApprovalAgree, modelApprovalReject } from '@/api/modelApproval'
import { approveToVisit, feedbackPortrait, feedbackSpeech, onePrompt, onePromptVisit, preferenceConfig, reportPage } from '@/api/report'
import { audioPushApi, oneRemindApi, perferApi, pushReportApi, saveInterpretApi, studyJobApi } from '@/api/weekly'
import { changes, manager, reads, visit } from '../../core/writes'
import { modelApprovals } from '../../models/modelApprovals'
import { modelsOf, pointsOf, RISKS } from '../../models/models'
import { dailyReportsOf, isDone, isUnsettled } from '../dailyReports'
import { managerReport } from '../managerReports'
import { weeklyReports, writeWeeklyReports } from '../weeklyReports'

const admin = '13600002109'
const reports = dailyReportsOf('101', '501')
const daily = reports[0]!
const ofDay = managerReport('501', daily.day).id
const sent = weeklyReports.find(({ estateId }) => estateId === '501')!.id
/** After a report is sent, nobody can add a remark. So this creates a new report that isn't sent yet. */
function waitingReport(): string {
  writeWeeklyReports()
  return weeklyReports.findLast(({ estateId }) => estateId === '502')!.id
}
const remark = { reportType: 1, remark: '周末到访集中' }
const missed = { visitId: visit.id, feedbackInfo: [], feedbackContent: '学区划片' }
const anyone = { open: 'anyone' } as const
const byManager = { by: manager }

const [risk] = modelsOf('301', RISKS).flatMap(({ id }) => pointsOf(id))
async function proposal(ask: Ask) {
  const rules = { positiveRuleMapList: [{ ruleName: '稳赚', ruleValue: '稳赚' }], negativeRuleMapList: [] }
  await ask(ruleMapPost, { speechId: risk!.id, hasLabel: 0, ...rules })
  return { modelApprovalId: modelApprovals.at(-1)!.id }
}

export default [
  changes(approveToVisit, { reportId: daily.id, visitId: daily.visits[0]!.id }),
  changes(feedbackSpeech, { ...missed, feedbackType: '2' }),
  changes(feedbackPortrait, { ...missed, feedbackType: '3' }),
  changes(preferenceConfig, { configKey: ['visitCus'] }, anyone),
  changes(onePrompt, { reportId: ofDay, userIds: daily.visits.filter(isUnsettled).map(({ userId }) => userId) }, byManager),
  changes(onePromptVisit, { reportId: ofDay, saleReportId: reports.find(report => !isDone(report))!.id }, byManager),
  changes(perferApi, { configKey: ['visitCus'] }, anyone),
  changes(audioPushApi, { reportId: sent }, byManager),
  changes(oneRemindApi, { reportId: sent, userId: '101' }, byManager),
  changes(studyJobApi, { reportId: sent, speechId: '921', detailList: [{ userId: '101', speechRate: 40 }] }, byManager),
  changes(saveInterpretApi, () => ({ reportId: waitingReport(), ...remark }), byManager),
  changes(pushReportApi, async (ask) => {
    const reportId = waitingReport()
    await ask(saveInterpretApi, { reportId, ...remark })
    return { reportId, hasImmediatelyPush: true }
  }, byManager),
  changes(modelApprovalAgree, proposal, { by: admin }),
  changes(modelApprovalReject, proposal, { by: admin }),
]

export const reading = reads(reportPage)
