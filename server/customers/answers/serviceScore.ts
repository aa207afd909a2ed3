import type { Me } from '../../account/sessions'
import type { Customer } from '../customers'
import type { ScoreCard, ScoredVisit } from '@/api/customerCards'
import { outSellingPointReachRecord, outVisitScoreCardInfo, outVisitScoreFindConfig } from '@/api/collaborate'
import { cardDetailInfo, cardFlowList, labelDetail, sellingPointReachRecord, visitScoreCardInfo, visitScoreCardReset, visitScoreFindConfig, visitScoreSellingPointReach } from '@/api/customerCards'
import { findAssignment, personOf } from '../../account/people'
import { answer, answerAnyone, refuse } from '../../core/http'
import { formatTimestamp } from '../../core/texts'
import { modelsOf, NEEDS, SALES } from '../../models/models'
import { customerFor, customerForToken } from '../customerAccess'
import { allVisits, tabOf, visitsBy } from '../customerVisits'
import { addDecision, aiScore, decisions, labelsOf, manualScore, reachOf, scoreRows } from '../serviceScores'

/** The visits that a request is about: a single visit, or all visits of the customer. */
function scoreContextFor(me: Me, visit: Partial<ScoredVisit>) {
  return scoreContextOf(customerFor(me, visit.customerId ?? ''), visit)
}
function scoreContextOf(customer: Customer, { visitId }: Partial<ScoredVisit>) {
  const visits = visitsBy(customer).filter(({ id }) => !visitId || id === visitId)
  if (visitId && !visits.length)
    refuse('该来访单不存在')
  return { customer, visits, rows: scoreRows(customer, visits), about: visitId || customer.id }
}

answer(visitScoreFindConfig, (input, me) => input?.customerId ? scoreRows(customerFor(me, input.customerId), []) : [{ id: '1' }])

answerAnyone(outVisitScoreFindConfig, ({ customerId, token }) => scoreRows(customerForToken(token, customerId), []))

function scoredVisits(customer: Customer, customerId: string): ScoredVisit[] {
  return [
    { ...allVisits, visitId: '', customerId },
    ...visitsBy(customer).map(visit => ({ ...tabOf(visit), visitId: visit.id, customerId })),
  ]
}
answer(sellingPointReachRecord, ({ customerId }, me) => scoredVisits(customerFor(me, customerId), customerId))
answerAnyone(outSellingPointReachRecord, ({ customerId, token }) => scoredVisits(customerForToken(token, customerId), customerId))

function cardOf({ rows, about }: ReturnType<typeof scoreContextOf>): ScoreCard {
  const manual = manualScore(about)
  return { serviceScore: manual ?? aiScore(rows), type: manual === undefined ? 1 : 2, visitScoreDetailList: rows }
}
answer(visitScoreCardInfo, (visit, me) => cardOf(scoreContextFor(me, visit)))
answerAnyone(outVisitScoreCardInfo, ({ token, ...visit }) => cardOf(scoreContextOf(customerForToken(token, visit.customerId ?? ''), visit)))

answer(cardFlowList, (visit, me) => {
  const { visits, rows, about } = scoreContextFor(me, visit)
  const score = aiScore(rows)
  const manual = manualScore(about)
  const decided = decisions.filter(decision => decision.about === about).map(({ time, userId, score, hasReset }) => ({
    createTime: formatTimestamp(time),
    type: 2,
    hasReset: Number(hasReset),
    operatorUserName: personOf(userId)!.name,
    score,
  }))
  return {
    noScore: score < 0 && manual === undefined,
    serviceScore: manual,
    aiServiceScore: score,
    scoreFlowVOList: [
      ...decided,
      ...score < 0 ? [] : [{ createTime: formatTimestamp(visits.at(-1)!.endTime), type: 1, hasReset: 0, operatorUserName: '', score }],
    ],
  }
})

answer(cardDetailInfo, (visit, me) => {
  const row = scoreContextFor(me, visit).rows.find(({ scoringType }) => scoringType === visit.type) ?? refuse('该评分项不存在')
  return { ...row, rate: row.totalScore }
})

answer(labelDetail, (visit, me) => labelsOf(scoreContextFor(me, visit).customer))

answer(visitScoreCardReset, ({ hasReset, score, ...visit }, me) => {
  const { about, customer: { estateId } } = scoreContextFor(me, visit)
  const roles = [me.post?.tenantRole, findAssignment(me.post, estateId)?.role]
  if (!roles.some(role => ['supperAdmin', 'weakAdmin', 'salerAdmin'].includes(role ?? '')))
    refuse('没有校准服务分的权限')
  const value = Number(score ?? 0)
  if (!(value >= 0 && value <= 100))
    refuse('分数须在0到100之间')
  addDecision({ about, time: Date.now(), userId: me.userId, score: value, hasReset: Boolean(hasReset) })
  return null
})

answer(visitScoreSellingPointReach, ({ type, ...visit }, me) => {
  const { customer, visits } = scoreContextFor(me, visit)
  const audioIds = visits.flatMap(({ recordingIds }) => recordingIds)
  const [model] = modelsOf(me.tenantId, type === 2 ? NEEDS : SALES)
  return { points: [{ ...allVisits, dimensions: reachOf(customer.id, audioIds, model!.id) }] }
})
