import type { Visit } from '../visits'
import { fetchNlpSpeechHitListApi, fetchNlpValueHitListApi, fetchVisitCardDataApi, modelAvailableList, visitBatchAnalyze, visitDetailInfo } from '@/api/visit'
import { answer, refuse } from '../../core/http'
import { hitsFor, modelIdsIn, modelsOf } from '../../models/models'
import { maySeeVisit } from '../visitAccess'
import { cardContent, cards } from '../visitCards'
import { recordingsOf } from '../visitFacts'
import { groupedVisit, visitFor } from '../visitRecords'
import { analyse, visits } from '../visits'

answer(fetchVisitCardDataApi, ({ visitId, cardId, modelId, sceneId }, me) => {
  const card = cards.find(({ id }) => id === cardId) ?? refuse('该卡片不存在')
  return { card, data: cardContent(card.type, visitFor(me, visitId), { modelId, sceneId }) }
})

for (const endpoint of [fetchNlpSpeechHitListApi, fetchNlpValueHitListApi]) {
  answer(endpoint, ({ fileIdList, speechIdList }, me) => {
    const [fileIds, speechIds] = [fileIdList, speechIdList].map(list => list.split(','))
    const heard = new Set(visits.filter(visit => maySeeVisit(me, visit)).flatMap(recordingsOf))
    return [...heard].filter(({ id }) => fileIds!.includes(id)).map(({ id, url }) => ({
      audioId: id,
      fileId: { id, audioId: id, url },
      hitItemList: hitsFor(me, id).filter(({ speechId }) => speechIds!.includes(speechId)),
    }))
  })
}

// ── Analysing again ─────────────────────────────────────────────────────────

answer(modelAvailableList, (_, { tenantId }) =>
  modelsOf(tenantId).map(({ id, modelName, modelCategory }) => ({ id, modelName, modelCategory })))
/** A visit that was never analysed starts with all models. */
const modelsFor = ({ modelIds, estateId }: Visit) => modelIds.length ? modelIds : modelIdsIn(estateId)
/** If several visits share a recording, only those that the user may see can be analysed again. */
answer(visitDetailInfo, (ids, me) => {
  const selectedVisits = visits.filter(visit => ids.includes(visit.id) && maySeeVisit(me, visit))
  if (!selectedVisits.length)
    refuse('请选择来访单')
  return selectedVisits.map(visit => ({
    customerInfoVO: groupedVisit(me, visit),
    analyzeModels: modelsFor(visit).map(modelId => ({ modelId })),
  }))
})
answer(visitBatchAnalyze, ({ ids, modelIds }, me) => {
  const chosen = ids.map(id => visitFor(me, id))
  if (!modelIds.every(modelId => modelsOf(me.tenantId).some(({ id }) => id === modelId)))
    refuse('该模型不存在')
  chosen.forEach(visit => analyse(visit, modelIds))
  return null
})
