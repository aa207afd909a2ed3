import { bindVisitApi, visitApi } from '@/api/binding'
import { toTime } from '@/utils/date'
import { personOf } from '../../account/people'
import { answer, refuse } from '../../core/http'
import { pageOf } from '../../core/paging'
import { formatTimestamp, maskedPhone } from '../../core/texts'
import { customerOf } from '../../customers/customers'
import { maySeeVisit, visibleRecordings, visibleVisits, visitsWithRecording } from '../visitAccess'
import { visitFor } from '../visitRecords'
import { bindRecordings } from '../visits'

answer(visitApi, ({ page, size, hasAudio, visitTimeStart, visitTimeEnd, visitSpecial, audioId }, me) => {
  const visits = visibleVisits(me)
    .filter(({ startTime, special, recordingIds }) =>
      (recordingIds.includes(audioId)
        || (startTime >= toTime(visitTimeStart) && startTime <= toTime(visitTimeEnd) && Boolean(special) === (visitSpecial === '1')))
      && (!hasAudio || String(recordingIds.length > 0) === hasAudio))
    .sort((a, b) => a.startTime - b.startTime)
  return pageOf(visits, { page: Number(page), size: Number(size) }, ({ id, startTime, userId, customerId }) => {
    const { name, phone, gender, avatar } = customerOf(customerId)!
    return {
      visit: { id, visitTime: formatTimestamp(startTime), majorSaleUser: personOf(userId) },
      customer: { name, phone: maskedPhone(phone), gender, customerAvatar: avatar },
    }
  })
})

answer(bindVisitApi, ({ visitIds, audioId, modelIds }, me) => {
  const { id } = visibleRecordings(me).find(recording => recording.id === audioId) ?? refuse('没有绑定该录音的权限')
  // The recording stays bound to visits that the user may not see.
  const others = visitsWithRecording(id).filter(visit => !maySeeVisit(me, visit))
  const chosen = visitIds.filter(visitId => !others.some(visit => visit.id === visitId)).map(visitId => visitFor(me, visitId))
  if (!chosen.length)
    refuse('请选择来访单')
  for (const visit of visitsWithRecording(id).filter(visit => !others.includes(visit)))
    visit.recordingIds = visit.recordingIds.filter(recordingId => recordingId !== id)
  chosen.forEach(visit => bindRecordings(visit, [id], modelIds))
  return null
})
