import { fetchNlpSpeechHitListApi, fetchNlpValueHitListApi, fetchVisitCardDataApi, modelAvailableList, visitBatchAnalyze, visitDetailInfo } from '@/api/visit'
import { answer, refuse } from '../http'
import { cardContent, cards } from '../visitCards'
import { recordingsOf, visitCard, visitFor } from '../visitRecords'
import { hits, modelOf, models } from '../world/models'
import { analyse, maySee, visits } from '../world/visits'

answer(fetchVisitCardDataApi, ({ visitId, cardId, modelId, sceneId }, me) => {
  const card = cards.find(({ id }) => id === cardId) ?? refuse('没有该卡片')
  return { card, data: cardContent(card.type, visitFor(me, visitId), { modelId, sceneId }) }
})

for (const endpoint of [fetchNlpSpeechHitListApi, fetchNlpValueHitListApi]) {
  answer(endpoint, ({ fileIdList, speechIdList }, me) => {
    const [fileIds, speechIds] = [fileIdList, speechIdList].map(list => list.split(','))
    const heard = visits.filter(visit => maySee(me, visit)).flatMap(recordingsOf).filter(({ id }, at, all) => fileIds!.includes(id) && all.findIndex(other => other.id === id) === at)
    return heard.map(({ id, url }) => ({ audioId: id, fileId: { id, audioId: id, url }, hitItemList: hits.filter(({ audioId, speechId }) => audioId === id && speechIds!.includes(speechId)) }))
  })
}

// ── Analysing again ─────────────────────────────────────────────────────────

answer(modelAvailableList, () => models.map(({ id, modelName, modelCategory }) => ({ id, modelName, modelCategory })))
answer(visitDetailInfo, (ids, me) => ids.map(id => visitFor(me, id)).map(visit => ({ customerInfoVO: visitCard(me, visit), analyzeModels: visit.modelIds.map(modelId => ({ modelId })) })))
answer(visitBatchAnalyze, ({ ids, modelIds }, me) => {
  const chosen = ids.map(id => visitFor(me, id))
  if (!modelIds.every(modelOf))
    refuse('没有该模型')
  chosen.forEach(visit => analyse(visit, modelIds))
  return null
})
