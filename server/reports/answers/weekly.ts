import type { Figures } from '../../analytics/figures'
import type { Measure } from '../../analytics/measures'
import type { Visit } from '../../visits/visits'
import type { Period } from '../reportFigures'
import type { WeeklyVisit } from '@/api/weekly'
import {
  getAudioCardInfoApi,
  getAudioCardListApi,
  getConsultCardApi,
  getDemandFirstCardApi,
  getDemandSecondCardApi,
  getDemandThirdCardApi,
  getInterpretApi,
  getNameApi,
  getRevisitCardApi,
  getSpeechFirstCardApi,
  getSpeechSecondCardApi,
  getSpeechThirdCardApi,
  getVisitCardListApi,
  getVisitinfoCardApi,
} from '@/api/weekly'
import { projectName } from '../../account/organization'
import { personOf, staffIn } from '../../account/people'
import { coverage, executionOf, measured, perConsultant } from '../../analytics/measures'
import { answerAnyone, refuse } from '../../core/http'
import { pageOf, parsePaging } from '../../core/paging'
import { formatTimestamp, maskedPhone } from '../../core/texts'
import { customerOf } from '../../customers/customers'
import { NEEDS, SALES } from '../../models/models'
import { countUnfinished, dailyReportsOf, isUnsettled } from '../dailyReports'
import { compare, compareConsultants, measuredPoints, pointRatesOf, recordedIn, weekIn } from '../reportFigures'
import { lessonFor } from '../requests'
import { TARGETS } from '../targets'
import { weeklyReportOf } from '../weeklyReports'

/** Everybody who has the link may read the report, also without a login. Nothing here can be changed, and phone numbers are masked. */
const reportOf = ({ reportId }: { reportId: string }) => weeklyReportOf(reportId) ?? refuse('该周报不存在')

function userOf(userId: string) {
  const { id, name, gender, avatar } = personOf(userId)!
  return { id, name, gender, avatar }
}

answerAnyone(getNameApi, (input) => {
  const { estateId, first, last, pushAt } = reportOf(input)
  return {
    estateName: projectName(estateId),
    startTimeStr: first.replaceAll('-', '.'),
    endTimeStr: last.replaceAll('-', '.'),
    operateIfPush: Boolean(pushAt),
  }
})
answerAnyone(getInterpretApi, input => reportOf(input).remarks)

// ── Visits and their recordings ─────────────────────────────────────────────

function toWeeklyVisit({ id, startTime, special, customerId, order }: Visit): WeeklyVisit {
  const { name, phone, gender, avatar } = customerOf(customerId)!
  return {
    visit: { id, visitTime: formatTimestamp(startTime), visitSpecial: Boolean(special), specialReason: special?.specialReason },
    customer: { name, phone: maskedPhone(phone), cusStatus: 30 + Math.min(order, 5), gender, avatar },
  }
}

const specialIn = ({ now }: Period) => now.visits.filter(({ special }) => special)
const unboundIn = ({ now }: Period) => now.visits.filter(isUnsettled)

answerAnyone(getVisitinfoCardApi, (input) => {
  const week = weekIn(reportOf(input))
  return {
    allVisitCount: week.now.visits.length,
    bindAudioCount: recordedIn(week).length,
    unbindAudioCount: unboundIn(week).length,
    unbindAudioCountIsSpecial: specialIn(week).length,
  }
})
answerAnyone(getVisitCardListApi, input => pageOf(specialIn(weekIn(reportOf(input))), parsePaging(input), toWeeklyVisit))
answerAnyone(getAudioCardListApi, input => pageOf(unboundIn(weekIn(reportOf(input))), parsePaging(input), toWeeklyVisit))

answerAnyone(getAudioCardInfoApi, (input) => {
  const report = reportOf(input)
  const [first, later] = [weekIn(report, 'first'), weekIn(report, 'later')]
  const counted = ({ now }: Period) => now.visits.filter(({ special }) => !special)
  const [ofFirst, ofLater] = [compare(first, coverage.audio), compare(later, coverage.audio)]
  return {
    firstVisitCount: counted(first).length,
    firstBindAudioVisitCount: recordedIn(first).length,
    firstUnbindAudioVisitCount: unboundIn(first).length,
    twoVisitCount: counted(later).length,
    twoBindAudioVisitCount: recordedIn(later).length,
    firstAudioCoverRate: ofFirst.rate,
    ifFirstRed: ofFirst.rate < TARGETS.coverage,
    firstIfUp: ofFirst.isUp,
    firstAudioCoverUpRate: ofFirst.change,
    twoAudioCoverRate: ofLater.rate,
    ifTwoRed: ofLater.rate < TARGETS.coverage,
    twoIfUp: ofLater.isUp,
    twoAudioCoverUpRate: ofLater.change,
  }
})

// ── What the consultants told ───────────────────────────────────────────────

/** The number of talk points that are shown with each consultant's rate. */
const SHOWN = 3

answerAnyone(getSpeechFirstCardApi, (input) => {
  const week = weekIn(reportOf(input), 'first')
  const points = measuredPoints(week.estateId, SALES)
  const execution = (figures: Figures) => executionOf(figures, points)
  const { rate, change, isUp } = compare(week, execution)
  return {
    firstBindAudioVisitCount: recordedIn(week).length,
    speechRate: rate,
    speechUpRate: change,
    ifRed: rate < TARGETS.execution,
    ifUp: isUp,
    rateInfos: compareConsultants(week, execution).map(({ userId, rate, change, isUp }) => ({
      user: userOf(userId),
      rate,
      upRate: change,
      ifUp: isUp,
    })),
  }
})

type PointRate = ReturnType<typeof pointRatesOf>[number]
const named = ({ point: { id, name } }: PointRate) => ({ speechId: id, speechName: name })
const withRate = (row: PointRate) => ({ ...named(row), speechRate: row.rate })

answerAnyone(getSpeechSecondCardApi, (input) => {
  const pointRates = pointRatesOf(weekIn(reportOf(input), 'first'), SALES)
  return { lowSpeechName: pointRates[0]?.point.name, speechInfos: pointRates.map(withRate) }
})
answerAnyone(getDemandSecondCardApi, input => pointRatesOf(weekIn(reportOf(input), 'first'), NEEDS).map(withRate))

/** How often each consultant told the point. */
function ratesFor({ estateId, now }: Period, { point }: PointRate) {
  const consultants = measured(perConsultant(estateId, now, own => executionOf(own, [point])))
  return consultants.map(({ userId, rate }) => ({ user: userOf(userId), rate }))
}

function speechInfos(week: Period, pointRates: PointRate[]) {
  return pointRates.map(row => ({
    ...named(row),
    rate: row.rate,
    hasStudyTask: Boolean(lessonFor(row.point.id)),
    speechInfos: ratesFor(week, row).map(({ user, rate }) => ({ user, speechRate: rate })),
  }))
}
const marked = (pointRates: PointRate[]) => pointRates.map(row => ({ ...named(row), rate: row.rate, ifRed: row.rate < TARGETS.execution }))

answerAnyone(getSpeechThirdCardApi, (input) => {
  const week = weekIn(reportOf(input), 'first')
  const weakest = pointRatesOf(week, SALES).slice(0, SHOWN)
  return { lowSpeechInfos: marked(weakest), speechInfos: speechInfos(week, weakest) }
})

answerAnyone(getRevisitCardApi, (input) => {
  const week = weekIn(reportOf(input), 'later')
  const strongest = pointRatesOf(week, SALES).reverse().slice(0, SHOWN)
  return {
    bindAudioTwoVisitCount: recordedIn(week).length,
    nbSpeechInfos: marked(strongest),
    speechInfos: speechInfos(week, strongest),
  }
})

// ── What the consultants asked ──────────────────────────────────────────────

answerAnyone(getDemandFirstCardApi, (input) => {
  const report = reportOf(input)
  const points = measuredPoints(report.estateId, NEEDS)
  const [first, all] = [weekIn(report, 'first'), weekIn(report)]
  const perVisit = (figures: Figures) => executionOf(figures, points)
  const perCustomer = (figures: Figures) => executionOf(figures, points, 'customer')
  const [ofFirst, ofCustomers] = [compare(first, perVisit), compare(all, perCustomer)]
  const details = (week: Period, measure: Measure) => compareConsultants(week, measure).map(({ userId, rate, change, isUp }) => ({
    user: userOf(userId),
    demandRate: rate,
    ifUpOrDownRate: change,
    ifUp: isUp,
  }))
  return {
    firstAverageDemandRate: ofFirst.rate,
    firstDemandRate: ofFirst.change,
    firstIfUp: ofFirst.isUp,
    ifFirstRed: ofFirst.rate < TARGETS.demand,
    cusAverageDemandRate: ofCustomers.rate,
    cusDemandRate: ofCustomers.change,
    cusIfUp: ofCustomers.isUp,
    firstDemandInfoDetails: details(first, perVisit),
    cusDemandInfoDetails: details(all, perCustomer),
  }
})

answerAnyone(getDemandThirdCardApi, (input) => {
  const week = weekIn(reportOf(input), 'first')
  const weakest = pointRatesOf(week, NEEDS).slice(0, SHOWN)
  return {
    lowDemandInfos: weakest.map(row => ({ ...withRate(row), ifRed: row.rate < TARGETS.demand })),
    demandInfos: weakest.map(row => ({
      ...withRate(row),
      hasStudyTask: Boolean(lessonFor(row.point.id)),
      demandInfos: ratesFor(week, row).map(({ user, rate }) => ({ user, demandRate: rate })),
    })),
  }
})

// ── What the consultants left undone ────────────────────────────────────────

answerAnyone(getConsultCardApi, (input) => {
  const { estateId, first, last } = reportOf(input)
  return staffIn(estateId).flatMap(({ id }) => {
    const reports = dailyReportsOf(id, estateId).filter(({ day }) => day >= first && day <= last)
    return reports.length ? [{ reportId: reports[0]!.id, user: userOf(id), ...countUnfinished(reports) }] : []
  })
})
