import type { Me } from '../../account/sessions'
import type { WeeklyReport } from '../weeklyReports'
import { audioPushApi, getPerferApi, oneRemindApi, perferApi, pushReportApi, saveInterpretApi, studyJobApi } from '@/api/weekly'
import { toTime } from '@/utils/date'
import { addDays, toDay } from '@/utils/day'
import { isManager, staffIn } from '../../account/people'
import { preferenceOf, savePreference } from '../../account/preferences'
import { answer, refuse } from '../../core/http'
import { dailyReportsOf, isUnsettled } from '../dailyReports'
import { pushWeekly } from '../reportCards'
import { weekIn } from '../reportFigures'
import { askForRecordings, askToFinish, askToStudy, lessonFor } from '../requests'
import { weeklyReportOf } from '../weeklyReports'

function managedReport(me: Me, id: string): WeeklyReport {
  const report = weeklyReportOf(id)
  return report && isManager(me, report.estateId) ? report : refuse('没有查看该周报的权限')
}

// ── Interpreting and sending the report ─────────────────────────────────────

/** After the first remark, only its writer may add remarks and send the report. Once the report is sent or scheduled, nobody may. */
function reportToInterpret(me: Me, id: string): WeeklyReport {
  const report = managedReport(me, id)
  if (report.pushAt)
    refuse('周报已推送')
  return report.remarks.every(({ userId }) => userId === me.userId) ? report : refuse('周报正在由其他人解读')
}

const CARDS = 10
const MAX_LENGTH = 500

answer(saveInterpretApi, ({ reportId, reportType, remark }, me) => {
  const report = reportToInterpret(me, reportId)
  const isAboutCard = Number.isInteger(reportType) && reportType >= 1 && reportType <= CARDS
  const isText = typeof remark === 'string' && remark.length > 0 && remark.length <= MAX_LENGTH
  if (!isAboutCard || !isText)
    refuse('解读内容有误')
  report.remarks = [...report.remarks.filter(other => other.reportType !== reportType), { reportType, remark, userId: me.userId }]
  return null
})

answer(pushReportApi, ({ reportId, hasImmediatelyPush, pushTime = '', pushDay }, me) => {
  const report = reportToInterpret(me, reportId)
  if (!report.remarks.length)
    refuse('请至少填写一条解读')
  const time = hasImmediatelyPush ? Date.now() : toTime(`${addDays(toDay(), pushDay === 2 ? 1 : 0)} ${pushTime}`)
  pushWeekly(report, time || refuse('请选择推送时间'))
  return null
})

// ── Sections ────────────────────────────────────────────────────────────────

answer(getPerferApi, (_, { userId }) => preferenceOf('weekly', userId))
answer(perferApi, ({ configKey }, { userId }) => {
  savePreference('weekly', userId, configKey)
  return null
})

// ── What is asked of consultants ────────────────────────────────────────────

answer(audioPushApi, ({ reportId, visitId }, me) => {
  const wanting = weekIn(managedReport(me, reportId)).now.visits.filter(visit => isUnsettled(visit) && (!visitId || visit.id === visitId))
  askForRecordings(me.userId, wanting.length ? wanting : refuse('来访单已处理'))
  return null
})

answer(oneRemindApi, ({ reportId, userId }, me) => {
  const { estateId, first, last } = managedReport(me, reportId)
  askToFinish(me.userId, dailyReportsOf(userId, estateId).filter(({ day }) => day >= first && day <= last))
  return null
})

answer(studyJobApi, ({ reportId, speechId, detailList }, me) => {
  const { estateId } = managedReport(me, reportId)
  // The report also names consultants who have left since: only their colleagues get the task.
  const learners = detailList.filter(({ userId }) => staffIn(estateId).some(({ id }) => id === userId))
  if (!learners.length)
    refuse('销售顾问不在该项目中')
  if (!lessonFor(speechId))
    refuse('该话术点暂无范文')
  learners.forEach(({ userId, speechRate }) => askToStudy(me.userId, userId, estateId, speechId, Number(speechRate) || 0))
  return null
})
