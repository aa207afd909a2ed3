import type { Me } from '../../account/sessions'
import type { Visit } from '../../visits/visits'
import type { MissedPoint, PointRecord, Rate, ReportVisit, RiskGroup } from '@/api/report'
import {
  approveToVisit,
  demandVisit,
  feedbackPortrait,
  feedbackSpeech,
  getAudioAmount,
  getNoSelectDemand,
  getNoSelectSpeech,
  getReportAllWarn,
  getReportDemand,
  getReportDetail,
  getReportFinishInfo,
  getReportFinishStatus,
  getReportPortrait,
  getReportSpeech,
  getReportWarn,
  getVisitTime,
  marketingVisit,
  portraitVisit,
  readReport,
  reportNoAssist,
  reportPage,
  reportToVisit,
} from '@/api/report'
import { periodOfDays } from '@/utils/day'
import { ANALYSED } from '@/utils/labels/visit'
import { findAssignment } from '../../account/people'
import { answer, refuse } from '../../core/http'
import { pageOf } from '../../core/paging'
import { formatTimestamp, maskedPhone } from '../../core/texts'
import { customerOf } from '../../customers/customers'
import { LABELS, modelOf, NEEDS, pointsOf, RISKS, SALES, talkPointOf } from '../../models/models'
import { badges } from '../../reception/badges'
import { visitCard } from '../../visits/answers/visitList'
import { missedPoints } from '../../visits/missedPoints'
import { cardContent } from '../../visits/visitCards'
import {
  analysisState,
  demandRate,
  executionRate,
  firstModel,
  hasTranscript,
  hitsIn,
  hitsOfVisit,
  isValidHit,
  recordingsOf,
  warnCount,
} from '../../visits/visitFacts'
import { visitFor } from '../../visits/visitRecords'
import { isRecorded } from '../../visits/visits'
import { dailyReportOf, dailyReportsOf, isDone, marksOf, unapprovedIn, unsettledIn } from '../dailyReports'
import { TARGETS } from '../targets'

/** A report is visible only to its consultant, not to managers. */
function reportFor(me: Me, id: string) {
  const report = dailyReportOf(id)
  return report?.userId === me.userId && findAssignment(me.post, report.estateId) ? report : refuse('没有查看该日报的权限')
}

// ── The report ──────────────────────────────────────────────────────────────

const isAnalysed = (visit: Visit) => analysisState(visit) === ANALYSED && hasTranscript(visit)

/** The average rate of the visits that were analysed, and whether it is too low. */
function reachedRate(visits: Visit[], measure: (visit: Visit) => number, target: number): Rate {
  const rates = visits.filter(isAnalysed).map(measure)
  const rate = Math.round(rates.reduce((sum, rate) => sum + rate, 0) / rates.length) || 0
  return { rate, hasAbnormal: rates.length > 0 && rate < target }
}
function ratesOf(visits: Visit[]) {
  const judgedBy = (category: number) => visits.filter(visit => firstModel(visit, category))
  return {
    speech: reachedRate(judgedBy(SALES), executionRate, TARGETS.execution),
    demand: reachedRate(judgedBy(NEEDS), demandRate, TARGETS.demand),
  }
}

const risksIn = (visit: Visit) => hitsIn(visit, RISKS).filter(isValidHit)

export function toReportCustomer({ customerId }: Visit): ReportVisit['customerInfo'] {
  const { name, phone, avatar, gender } = customerOf(customerId)!
  return { name, phone: maskedPhone(phone), avatar, gender }
}

function entryOf(visit: Visit, isApproved: boolean): ReportVisit {
  return {
    visitInfo: {
      id: visit.id,
      visitTime: formatTimestamp(visit.startTime),
      analyzeStatus: analysisState(visit),
      ifAssist: isApproved,
      cusStatus: 30 + Math.min(visit.order, 5),
      minorSaleUsers: visit.assistantIds.map(id => ({ id })),
      audioCount: visit.recordingIds.length,
      warnCount: warnCount(visit),
    },
    customerInfo: toReportCustomer(visit),
    exInfo: { bindAudioCount: visit.recordingIds.length, ...ratesOf([visit]) },
  }
}

answer(getReportDetail, ({ reportId }, me) => {
  const report = reportFor(me, reportId)
  const { visits } = report
  const [first, later] = [visits.filter(({ order }) => order === 1), visits.filter(({ order }) => order > 1)]
  const unbound = (visits: Visit[]) => visits.filter(visit => !isRecorded(visit)).length
  const unapproved = unapprovedIn(report)
  return {
    baseVisitCount: visits.length,
    firstVisitCount: first.length,
    firstNoBindAudioCount: unbound(first),
    twoVisitCount: later.length,
    twoNoBindAudioCount: unbound(later),
    visitDetailInfos: visits.map(visit => entryOf(visit, !unapproved.includes(visit))),
    noDealVisitCount: unsettledIn(report).length,
    riskCount: new Set(visits.flatMap(risksIn)).size,
    ...ratesOf(visits),
  }
})

answer(getAudioAmount, ({ reportId }, me) => {
  const report = reportFor(me, reportId)
  const badge = badges.find(({ userId, estateId }) => userId === me.userId && estateId === report.estateId)
  return { visitCount: report.visits.length, audioNoUpCount: unsettledIn(report).length, supplier: badge?.provider.toUpperCase() ?? '' }
})

answer(getVisitTime, ({ reportId }, me) => {
  const { day } = reportFor(me, reportId)
  return periodOfDays([day, day])
})

answer(readReport, ({ reportId }, me) => {
  reportFor(me, reportId)
  marksOf(reportId).read = true
  return null
})

const LATEST = 7
const latest = (me: Me, reportId: string) => dailyReportsOf(me.userId, reportFor(me, reportId).estateId).slice(0, LATEST)

answer(getReportFinishStatus, ({ reportId }, me) => !latest(me, reportId).every(isDone))
answer(getReportFinishInfo, ({ reportId }, me) => latest(me, reportId).map((report) => {
  const day = report.day.slice(5).replace('-', '.')
  return { reportId: report.id, startStr: day, endStr: day, ifDeal: isDone(report) }
}))

answer(approveToVisit, ({ visitId, reportId }, me) => {
  if (!reportFor(me, reportId).visits.some(({ id }) => id === visitId))
    refuse('日报中没有该来访单')
  marksOf(reportId).approved.add(visitId)
  return null
})

answer(reportPage, ({ reportId, ...paging }, me) => pageOf(unsettledIn(reportFor(me, reportId)), paging, visitCard))
answer(reportNoAssist, ({ reportId }, me) => unapprovedIn(reportFor(me, reportId)).length)

// ── What the analysis found ─────────────────────────────────────────────────

const noChoice = { modelId: '', sceneId: '' }
function modelsOf({ modelIds }: Visit, category: number) {
  return modelIds.map(id => modelOf(id)!).filter(({ modelCategory }) => modelCategory === category)
}
const mentionedPointIds = (visit: Visit) => new Set(hitsOfVisit(visit).map(({ speechId }) => speechId))

answer(getReportSpeech, ({ visitId }, me) => {
  const visit = visitFor(me, visitId)
  const told = mentionedPointIds(visit)
  return modelsOf(visit, SALES).map(({ id, modelName }) => ({
    modelName,
    speech: pointsOf(id).map(({ id: speechId, name: speechName }) => ({ speechId, speechName, execRate: Number(told.has(speechId)) })),
  }))
})
answer(getReportDemand, ({ visitId }, me) => pointRecord(visitFor(me, visitId), NEEDS).visitDemands!)
answer(getReportPortrait, ({ visitId }, me) => {
  const { labels } = cardContent('label', visitFor(me, visitId), noChoice)
  return labels.map(({ speechTags: speechInfos, ...dimension }) => ({ ...dimension, speechInfos }))
})

/** Leaves out risks that were judged invalid. */
function riskGroups(visit: Visit): RiskGroup[] {
  const counted = new Set(risksIn(visit).map(({ speechId }) => speechId))
  return cardContent('risk', visit, noChoice).tags.filter(({ speechId }) => counted.has(speechId))
}
answer(getReportWarn, ({ visitId }, me) => riskGroups(visitFor(me, visitId)))
answer(getReportAllWarn, ({ reportId }, me) => reportFor(me, reportId).visits.flatMap(riskGroups))

function missedIn(visit: Visit, category: number): MissedPoint[] {
  const told = mentionedPointIds(visit)
  const missed = modelsOf(visit, category).flatMap(({ id }) => pointsOf(id)).filter(({ id }) => !told.has(id))
  return missed.map(({ id: speechId, name: speechName, modelId, dimensionId }) => ({ modelId, dimensionId, speechId, speechName }))
}
answer(getNoSelectSpeech, ({ visitId }, me) => missedIn(visitFor(me, visitId), SALES))
answer(getNoSelectDemand, ({ visitId }, me) => missedIn(visitFor(me, visitId), NEEDS))

// ── One figure of several visits ────────────────────────────────────────────

answer(reportToVisit, ({ reportId, visitId }, me) => (visitId ? [visitFor(me, visitId)] : reportFor(me, reportId!).visits).map(visitCard))

/** The talk points of the model by which the figure is measured, and which of them came up. */
function pointRecord(visit: Visit, category: number): PointRecord {
  const points = pointsOf(firstModel(visit, category) ?? '')
  const hits = hitsOfVisit(visit)
  return {
    visitId: visit.id,
    visitDemands: points.map(({ id: speechId, name: speechName, modelId, dimensionId }) => {
      const files = [...new Set(hits.filter(hit => hit.speechId === speechId).map(({ audioId }) => audioId))]
      const matches = files.map(id => ({ fileId: { id }, speechId }))
      return { modelId, dimensionId, speechId, speechName, hasSelected: matches.length > 0, matches }
    }),
    audios: recordingsOf(visit).map(({ id, audioName, url }) => ({ id, name: audioName, fileId: { id, url } })),
  }
}

answer(demandVisit, ({ visitId }, me) => {
  const visit = visitFor(me, visitId)
  return { ...pointRecord(visit, NEEDS), demandRate: demandRate(visit) }
})
answer(marketingVisit, ({ visitId }, me) => {
  const visit = visitFor(me, visitId)
  return { ...pointRecord(visit, SALES), demandRate: executionRate(visit) }
})
answer(portraitVisit, ({ visitId }, me) => pointRecord(visitFor(me, visitId), LABELS))

for (const endpoint of [feedbackSpeech, feedbackPortrait]) {
  answer(endpoint, ({ visitId, feedbackInfo = [], feedbackContent }, me) => {
    const speechIds = feedbackInfo.map(({ speechId }) => speechId)
    if (!speechIds.every(talkPointOf))
      refuse('该话术点不存在')
    missedPoints.push({ visitId: visitFor(me, visitId).id, userId: me.userId, speechIds, text: String(feedbackContent).slice(0, 100) })
    return null
  })
}
