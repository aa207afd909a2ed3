import type { Me } from '../../account/sessions'
import type { StatQuery } from '@/api/analytics'
import type { OfClass } from '@/api/analyticsDetail'
import { dataResistancePoint, portraitInsightCard, reportUserStat, rhetoricCardStat } from '@/api/analytics'
import { geAttentionAIApi, geAttentionListApi, getAttantionTotaleApi } from '@/api/analyticsDetail'
import { toTime } from '@/utils/date'
import { maskedPhone } from '../../core/texts'
import { answerOf, profileFields } from '../../customers/customerFields'
import { customerOf } from '../../customers/customers'
import { recordingOf } from '../../recordings/recordings'
import { scriptsOf, sentencesOf } from '../../scripts/scriptCentre'
import { mayPlayRecording } from '../../visits/visitAccess'
import { answerFigures as answer } from '../answerFigures'
import { figuresOf } from '../figures'
import { consultantsNow, passagesOf, resistanceOf, usageOf } from '../measures'
import { monthReport } from '../monthReport'

/** The fields that the portrait card lists, each with the number of customers for whom it is known. */
const portraitFields = profileFields.filter(({ key }) => ['purpose', 'concerns', 'wish', 'area'].includes(key))
answer(portraitInsightCard, (query, { estateId }) => {
  const { customers } = figuresOf(estateId, query)
  const portraits = portraitFields.map(field => ({
    fieldCode: field.id,
    fieldName: field.title,
    count: customers.filter(customer => answerOf(customer, field)).length,
  }))
  return { portraits }
})

answer(rhetoricCardStat, (query, me) => {
  const { estateId } = me
  const [from, to] = [toTime(query.startTime), toTime(query.endTime)]
  const written = scriptsOf(estateId).flatMap(sentencesOf).filter(({ createTime }) => createTime >= from && createTime <= to)
  return {
    editCount: written.length,
    wordCount: written.reduce((sum, { text }) => sum + text.length, 0),
    lookCount: Math.abs(usageOf(estateId, consultantsNow(estateId, '', me), query).learn),
  }
})

answer(reportUserStat, (_, me) => monthReport(me))

// ── Objections against buying ───────────────────────────────────────────────

answer(dataResistancePoint, (query, { estateId }) => ({ resistancePoints: resistanceOf(figuresOf(estateId, query)) }))

/** What customers said against buying. Each passage links to its recording, so users get only the passages that they may hear. */
function passagesFor(query: StatQuery & OfClass, me: Me) {
  const passages = passagesOf(figuresOf(me.estateId, query), query.className)
  return passages.filter(({ audios }) => mayPlayRecording(me, recordingOf(audios[0]!.id)!))
}
answer(getAttantionTotaleApi, (query, me) => ({ total: passagesFor(query, me).length }))
answer(geAttentionListApi, ({ page = 1, pageSize = 20, ...query }, me) => {
  const passages = passagesFor(query, me)
  return {
    contents: passages.slice((page - 1) * pageSize, page * pageSize).map(({ customerId, textFragment, audios }) => {
      const { name, phone } = customerOf(customerId)!
      return { cusName: name, cusPhone: maskedPhone(phone), text: textFragment, audioId: audios[0]!.id }
    }),
    more: passages.length > page * pageSize,
  }
})

/** Advice against each class of objection, as an experienced consultant would give it. */
const advice: Record<string, string> = {
  价格超预算: '先算清首付与月供，再对照同户型的低楼层或小一档户型，让客户看到负担得起的选择。',
  竞品更便宜: '承认单价差异，按得房率、配套和交付标准逐项对比总价，不评价对方楼盘。',
  学区不确定: '说明划片以当年文件为准，出示近三年的划片情况，不作承诺。',
  担心不保值: '用片区规划和近两年的成交说话，不预测涨幅。',
}
answer(geAttentionAIApi, (query, { estateId }) => {
  const figures = figuresOf(estateId, query)
  const objection = resistanceOf(figures).find(({ className }) => className === query.className)
  if (!objection)
    return { aiAnalysis: '' }
  const speakers = new Set(passagesOf(figures, query.className).map(({ customerId }) => customerOf(customerId)!))
  const levels = [...'ABC'].map(level => `${level}级${[...speakers].filter(({ intent }) => intent === level).length}位`)
  const summary = `本期有${objection.cusNumber}位客户提到“${query.className}”，占到访客户的${objection.rate}%，其中${levels.join('、')}。`
  return { aiAnalysis: `${summary}\n建议：${advice[query.className] ?? ''}` }
})
