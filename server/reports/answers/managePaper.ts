import type { Me } from '../../account/sessions'
import type { ManagerReport } from '../managerReports'
import { getPreferenceConfig, onePrompt, onePromptVisit, preferenceConfig, reportInfoMange } from '@/api/report'
import { isManager, personOf, staffIn } from '../../account/people'
import { preferenceOf, savePreference } from '../../account/preferences'
import { coverage } from '../../analytics/measures'
import { answer, refuse } from '../../core/http'
import { formatTimestamp } from '../../core/texts'
import { consultant } from '../../visits/visitRecords'
import { isRecorded } from '../../visits/visits'
import { countUnfinished, dailyReportOf, dailyReportsOf, daysUndone, isUnsettled, reportMarks } from '../dailyReports'
import { managerReportOf } from '../managerReports'
import { compare, dayIn, recordedIn } from '../reportFigures'
import { askForRecordings, askToFinish } from '../requests'
import { TARGETS } from '../targets'
import { toReportCustomer } from './report'

function managedReport(me: Me, id: string): ManagerReport {
  const report = managerReportOf(id)
  return report && isManager(me, report.estateId) ? report : refuse('没有查看该日报的权限')
}

const FELL = 1
const ROSE = 2

function coverOf(report: ManagerReport, stage: 'first' | 'later') {
  const period = dayIn(report, stage)
  const { rate, change, isUp } = compare(period, coverage.audio)
  const isMeasured = coverage.audio(period.now) !== null
  return {
    count: recordedIn(period).length,
    rate,
    isAbnormal: isMeasured && rate < TARGETS.coverage,
    unit: isUp ? ROSE : FELL,
    change,
  }
}

/** The visits of the day that still need a recording, and the consultants who received customers but recorded none of them. */
function unrecordedOn(report: ManagerReport) {
  const { visits } = dayIn(report).now
  const unsettled = visits.filter(isUnsettled)
  const recording = new Set(visits.filter(isRecorded).map(({ userId }) => userId))
  const owing = new Set(unsettled.map(({ userId }) => userId))
  return { unsettled, silent: [...owing].filter(userId => !recording.has(userId)) }
}

answer(reportInfoMange, ({ id }, me) => {
  const report = managedReport(me, id)
  const { estateId, day } = report
  const { visits } = dayIn(report).now
  const special = visits.filter(({ special }) => special)
  const [first, later] = [coverOf(report, 'first'), coverOf(report, 'later')]
  return {
    visitCus: {
      visitCusCount: visits.length,
      normalVisitCusCount: visits.length - special.length,
      specialVisitCusCount: special.length,
      visitInfos: special.map(visit => ({
        visitInfo: {
          id: visit.id,
          visitTime: formatTimestamp(visit.startTime),
          cusStatus: 30 + Math.min(visit.order, 6),
          specialReason: visit.special!.specialReason,
          majorSaleUser: { avatar: personOf(visit.userId)?.avatar },
        },
        customerInfo: toReportCustomer(visit),
      })),
    },
    audioCover: {
      firstVisitCount: first.count,
      firstAudioCoverRate: first.rate,
      hasFirstAbnormal: first.isAbnormal,
      firstLastWeekUnit: first.unit,
      firstLastWeekUp: first.change,
      twoVisitCount: later.count,
      twoAudioCoverRate: later.rate,
      hasTwoAbnormal: later.isAbnormal,
      twoLastWeekUnit: later.unit,
      twoLastWeekUp: later.change,
      userApps: unrecordedOn(report).silent.map(consultant),
    },
    saleCompleteInfos: staffIn(estateId).flatMap(({ id: userId }) => {
      const dailyReport = dailyReportsOf(userId, estateId).find(report => report.day === day)
      if (!dailyReport)
        return []
      return [{
        reportId: dailyReport.id,
        hasRead: Number(reportMarks.get(dailyReport.id)?.read ?? false),
        user: consultant(userId),
        ...countUnfinished([dailyReport]),
        noDealDay: daysUndone(userId, estateId, day),
      }]
    }),
  }
})

answer(getPreferenceConfig, (_, { userId }) => preferenceOf('daily', userId))
answer(preferenceConfig, ({ configKey }, { userId }) => {
  savePreference('daily', userId, configKey)
  return null
})

answer(onePrompt, ({ reportId, userIds }, me) => {
  const { unsettled } = unrecordedOn(managedReport(me, reportId))
  askForRecordings(me.userId, unsettled.filter(({ userId }) => userIds.includes(userId)))
  return null
})

answer(onePromptVisit, ({ reportId, saleReportId }, me) => {
  const { estateId } = managedReport(me, reportId)
  const report = dailyReportOf(saleReportId)
  askToFinish(me.userId, report?.estateId === estateId ? [report] : refuse('该日报不存在'))
  return null
})
