import type { Me } from '../../account/sessions'
import type { Recording } from '../../recordings/recordings'
import { audioBindGroupApi, fetchCanBindAudiosApi, fetchVisitBindAudiosApi, fetchVisitUnbindAudiosApi, getBindGroupApi } from '@/api/visit'
import { fromDate, toTime } from '@/utils/date'
import { isManager } from '../../account/people'
import { answer, refuse } from '../../core/http'
import { pageOf } from '../../core/paging'
import { recordings } from '../../recordings/recordings'
import { visitsWithRecording } from '../visitAccess'
import { audioRecord, groupedVisit, visitFor, visitsSharingRecording } from '../visitRecords'
import { bindRecordings } from '../visits'

/** Managers can bind all recordings of the project, consultants only their own. */
function bindableRecordings(me: Me): Recording[] {
  const ofProject = recordings.filter(({ estateId }) => estateId === me.estateId)
  return isManager(me) ? ofProject : ofProject.filter(({ userId }) => userId === me.userId)
}

answer(getBindGroupApi, ({ visiId }, me) => visitsSharingRecording(visitFor(me, visiId)).map(visit => groupedVisit(me, visit)))

answer(fetchCanBindAudiosApi, ({ startTime, endTime, page, size, excludeAudioIds }, me) => {
  const recordings = bindableRecordings(me)
    .filter(({ id, startTime: began }) => !excludeAudioIds.includes(id) && began >= toTime(startTime) && began <= toTime(endTime))
    .sort((a, b) => b.startTime - a.startTime)
  return pageOf(recordings, { page, size }, recording => audioRecord(recording))
})

answer(audioBindGroupApi, (ids, me) => bindableRecordings(me)
  .filter(({ id }) => ids.includes(id) && visitsWithRecording(id).length)
  .map(({ id, startTime }) => ({
    audioInfo: { audioTime: fromDate(startTime, 'yyyy.MM.dd hh:mm') },
    customerInfoVOList: visitsWithRecording(id).map(visit => groupedVisit(me, visit)),
  })))

answer(fetchVisitBindAudiosApi, ({ visitId, audioIds, modelIds }, me) => {
  const visit = visitFor(me, visitId)
  if (!audioIds.every(id => bindableRecordings(me).some(recording => recording.id === id)))
    refuse('没有绑定该录音的权限')
  bindRecordings(visit, audioIds, modelIds)
  return null
})

answer(fetchVisitUnbindAudiosApi, ({ visitId, audioIds }, me) => {
  const visit = visitFor(me, visitId)
  visit.recordingIds = visit.recordingIds.filter(id => !audioIds.includes(id))
  return null
})
