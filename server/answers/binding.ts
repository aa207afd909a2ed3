import type { Me } from '../world/sessions'
import type { Visit } from '../world/visits'
import type { VisitCard } from '@/api/binding'
import { audioBindGroupApi, bindVisitApi, modelAvailableList, visitApi, visitDetailInfo } from '@/api/binding'
import { toTime } from '@/utils/date'
import { answer, refuse } from '../http'
import { customerOf } from '../world/customers'
import { models } from '../world/models'
import { isManager, personOf } from '../world/people'
import { clock, maskedPhone, pageOf, receives, recordingsSeenBy, visitsSeenBy, visitsWith } from '../world/sight'

const recordingFor = (me: Me, id: string) => recordingsSeenBy(me).find(recording => recording.id === id) ?? refuse('没有该录音的权限')
const visitFor = (me: Me, id: string) => visitsSeenBy(me).find(visit => visit.id === id) ?? refuse('没有该来访单的权限')

answer(visitApi, ({ page, size, hasAudio, visitTimeStart, visitTimeEnd, visitSpecial }, me) => {
  const found = visitsSeenBy(me)
    .filter(({ startTime, special, recordingIds }) =>
      startTime >= toTime(visitTimeStart) && startTime <= toTime(visitTimeEnd)
      && Boolean(special) === (visitSpecial === '1')
      && (!hasAudio || String(recordingIds.length > 0) === hasAudio))
    .sort((a, b) => a.startTime - b.startTime)
  const rows = pageOf(found, page, size)
  return {
    ...rows,
    content: rows.content.map(({ id, startTime, userId, customerId }) => {
      const { name, phone, gender, avatar } = customerOf(customerId)!
      return { visit: { id, visitTime: clock(startTime), majorSaleUser: personOf(userId) }, customer: { name, phone: maskedPhone(phone), gender, customerAvatar: avatar } }
    }),
  }
})

function cardOf(visit: Visit, { userId, post }: Me): VisitCard {
  const { name, phone, gender, avatar } = customerOf(visit.customerId)!
  return {
    visitId: visit.id,
    name,
    phone: maskedPhone(phone),
    hasManageUser: isManager(post) || receives(visit, userId),
    visitTime: clock(visit.startTime),
    visitSpecial: visit.special ? 1 : 0,
    visitCount: visit.order,
    customerAvatar: avatar,
    gender,
    userAvatar: personOf(visit.userId)?.avatar,
  }
}

/** The models that a visit was last analysed with, where they are not the usual ones. */
const chosenModels = new Map<string, string[]>()
const usual = models.map(({ id }) => id)

answer(visitDetailInfo, (ids, me) => ids.map(id => ({
  customerInfoVO: cardOf(visitFor(me, id), me),
  analyzeModels: (chosenModels.get(id) ?? usual).map(modelId => ({ modelId })),
})))

answer(audioBindGroupApi, (ids, me) => ids.flatMap((id) => {
  const bound = visitsWith(recordingFor(me, id).id)
  return bound.length ? [{ audioInfo: { id }, customerInfoVOList: bound.map(visit => cardOf(visit, me)) }] : []
}))

answer(bindVisitApi, ({ visitIds, audioId, modelIds }, me) => {
  const { id } = recordingFor(me, audioId)
  const chosen = visitIds.map(visitId => visitFor(me, visitId))
  if (!chosen.length)
    refuse('请选择来访单')
  for (const visit of visitsWith(id))
    visit.recordingIds = visit.recordingIds.filter(recordingId => recordingId !== id)
  for (const visit of chosen) {
    visit.recordingIds = [...visit.recordingIds, id]
    if (modelIds)
      chosenModels.set(visit.id, modelIds)
  }
  return null
})

answer(modelAvailableList, () => models.map(({ id, modelName, modelCategory }) => ({ id, modelName, modelCategory })))
