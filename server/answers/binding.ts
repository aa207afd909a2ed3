/*
 * Lists the visits a user may see and binds a recording to those chosen. Binding replaces earlier
 * bindings, and each chosen visit is analysed again with the given models.
 */
import { bindVisitApi, visitApi } from '@/api/binding'
import { toTime } from '@/utils/date'
import { answer, refuse } from '../http'
import { pageOf } from '../paging'
import { clock, maskedPhone } from '../texts'
import { visitFor } from '../visitRecords'
import { customerOf } from '../world/customers'
import { personOf } from '../world/people'
import { recordingsSeenBy, visitsSeenBy, visitsWith } from '../world/sight'
import { analyse } from '../world/visits'

answer(visitApi, ({ page, size, hasAudio, visitTimeStart, visitTimeEnd, visitSpecial }, me) => {
  // An absent hasAudio lets all visits through; otherwise it is compared as the text 'true' or
  // 'false'. Any visitSpecial other than '1' selects ordinary visits only.
  const found = visitsSeenBy(me)
    .filter(({ startTime, special, recordingIds }) =>
      startTime >= toTime(visitTimeStart) && startTime <= toTime(visitTimeEnd)
      && Boolean(special) === (visitSpecial === '1')
      && (!hasAudio || String(recordingIds.length > 0) === hasAudio))
    .sort((a, b) => a.startTime - b.startTime)
  return pageOf(found, { page: Number(page), size: Number(size) }, ({ id, startTime, userId, customerId }) => {
    const { name, phone, gender, avatar } = customerOf(customerId)!
    return { visit: { id, visitTime: clock(startTime), majorSaleUser: personOf(userId) }, customer: { name, phone: maskedPhone(phone), gender, customerAvatar: avatar } }
  })
})

answer(bindVisitApi, ({ visitIds, audioId, modelIds }, me) => {
  const { id } = recordingsSeenBy(me).find(recording => recording.id === audioId) ?? refuse('没有该录音的权限')
  // All visits are looked up before anything changes, so one refusal leaves every binding as it
  // was.
  const chosen = visitIds.map(visitId => visitFor(me, visitId))
  if (!chosen.length)
    refuse('请选择来访单')
  // The recording is first taken off every visit that has it. This also keeps a chosen visit that
  // already had it from listing it twice.
  for (const visit of visitsWith(id))
    visit.recordingIds = visit.recordingIds.filter(recordingId => recordingId !== id)
  for (const visit of chosen) {
    visit.recordingIds = [...visit.recordingIds, id]
    analyse(visit, modelIds)
  }
  return null
})
