import type { Me } from '../../account/sessions'
import type { Customer } from '../customers'
import type { ScoreCard, ScoredVisit } from '@/api/customerCards'
import { outSellingPointReachRecord, outVisitScoreCardInfo, outVisitScoreFindConfig } from '@/api/collaborate'
import { cardDetailInfo, cardFlowList, labelDetail, sellingPointReachRecord, visitScoreCardInfo, visitScoreCardReset, visitScoreFindConfig, visitScoreSellingPointReach } from '@/api/customerCards'
import { personOf, placeIn } from '../../account/people'
import { answer, answerAnyone, refuse } from '../../core/http'
import { clock } from '../../core/texts'
import { modelsOf, NEEDS, SALES } from '../../models/models'
import { customerAt, customerFor } from '../customerAccess'
import { allVisits, tabOf, visitsBy } from '../customerVisits'
import { aiScore, decide, decisions, labelsOf, manualScore, reachOf, scoreRows } from '../serviceScores'

/** The visits that a question is about: one, or all of the customer's. */
function asked(me: Me, visit: Partial<ScoredVisit>) {
  return scored(customerFor(me, visit.customerId ?? ''), visit)
}
function scored(customer: Customer, { visitId }: Partial<ScoredVisit>) {
  const visits = visitsBy(customer).filter(({ id }) => !visitId || id === visitId)
  if (visitId && !visits.length)
    refuse('没有该来访单')
  return { customer, visits, rows: scoreRows(customer, visits), about: visitId || customer.id }
}

answer(visitScoreFindConfig, (input, me) => input?.customerId ? scoreRows(customerFor(me, input.customerId), []) : [{ id: '1' }])

answerAnyone(outVisitScoreFindConfig, ({ customerId, token }) => scoreRows(customerAt(token, customerId), []))

function scoredVisits(customer: Customer, customerId: string): ScoredVisit[] {
  return [
    { ...allVisits, visitId: '', customerId },
    ...visitsBy(customer).map(visit => ({ ...tabOf(visit), visitId: visit.id, customerId })),
  ]
}
answer(sellingPointReachRecord, ({ customerId }, me) => scoredVisits(customerFor(me, customerId), customerId))
answerAnyone(outSellingPointReachRecord, ({ customerId, token }) => scoredVisits(customerAt(token, customerId), customerId))

function cardOf({ rows, about }: ReturnType<typeof scored>): ScoreCard {
  const manual = manualScore(about)
  return { serviceScore: manual ?? aiScore(rows), type: manual === undefined ? 1 : 2, visitScoreDetailList: rows }
}
answer(visitScoreCardInfo, (visit, me) => cardOf(asked(me, visit)))
answerAnyone(outVisitScoreCardInfo, ({ token, ...visit }) => cardOf(scored(customerAt(token, visit.customerId ?? ''), visit)))

answer(cardFlowList, (visit, me) => {
  const { visits, rows, about } = asked(me, visit)
  const score = aiScore(rows)
  const manual = manualScore(about)
  const decided = decisions.filter(decision => decision.about === about).map(({ time, userId, score, hasReset }) => ({
    createTime: clock(time),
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
      ...score < 0 ? [] : [{ createTime: clock(visits.at(-1)!.endTime), type: 1, hasReset: 0, operatorUserName: '', score }],
    ],
  }
})

answer(cardDetailInfo, (visit, me) => {
  const row = asked(me, visit).rows.find(({ scoringType }) => scoringType === visit.type) ?? refuse('没有该评分项')
  return { ...row, rate: row.totalScore }
})

answer(labelDetail, (visit, me) => labelsOf(asked(me, visit).customer))

answer(visitScoreCardReset, ({ hasReset, score, ...visit }, me) => {
  const { about, customer: { estateId } } = asked(me, visit)
  const roles = [me.post?.tenantRole, placeIn(me.post, estateId)?.role]
  if (!roles.some(role => ['supperAdmin', 'weakAdmin', 'salerAdmin'].includes(role ?? '')))
    refuse('没有校准服务分的权限')
  const value = Number(score ?? 0)
  if (!(value >= 0 && value <= 100))
    refuse('分数须在0到100之间')
  decide({ about, time: Date.now(), userId: me.userId, score: value, hasReset: Boolean(hasReset) })
  return null
})

answer(visitScoreSellingPointReach, ({ type, ...visit }, me) => {
  const { customer, visits } = asked(me, visit)
  const audioIds = visits.flatMap(({ recordingIds }) => recordingIds)
  const [model] = modelsOf(me.tenantId, type === 2 ? NEEDS : SALES)
  return { points: [{ ...allVisits, dimensions: reachOf(customer.id, audioIds, model!.id) }] }
})
