import { reportNoAudio } from '@/api/report'
import { hasApiExport, ignoreAllReceive, ignoreReceive, isMinglue } from '@/api/virtualVisit'
import { appUploadApi, deviceProvide, fetchIgnoreAudioAllApi, fetchIgnoreAudioApi, fetchVisitAudioPageApi, managerWifiStatus, msgCloseBluetoothError, msgNoConnote, msgOpenBluetoothError, startVisitAudio, stopVisitAudio, visitAudioRunning } from '@/api/visitManager'
import { fromDate, toTime } from '@/utils/date'
import { answer, newId, refuse } from '../../core/http'
import { pageOf } from '../../core/paging'
import { formatTimestamp } from '../../core/texts'
import { addRecording, transcribe } from '../../models/models'
import { createRecording, recordings } from '../../recordings/recordings'
import { badges, badgeWornBy } from '../badges'
import { beginReception, currentReceptionOf, runningReceptionOf } from '../receptions'
import { endReception, removeWaiting, waitingOf } from '../waiting'

const TRANSCRIPTION_MS = 20000

answer(deviceProvide, (_, me) => {
  const { deviceNo: sn, provider, recordUploadPattern, deviceCategoryCode } = badgeWornBy(me) ?? {}
  return sn ? { sn, provider: provider!, recordUploadPattern: recordUploadPattern!, deviceCategoryCode: deviceCategoryCode! } : null
})

answer(managerWifiStatus, (_, me) => {
  const { onlineStatus, electricity } = badgeWornBy(me) ?? {}
  return onlineStatus === undefined ? null : { onlineStatus, electricity: electricity! }
})

answer(visitAudioRunning, (_, me) => {
  const current = currentReceptionOf(me)
  return current ? { id: current.id, serviceStatus: current.status, startVisitTime: formatTimestamp(current.startTime) } : null
})

answer(startVisitAudio, ({ model }, me) => {
  const badge = badgeWornBy(me) ?? refuse('您还没有绑定工牌')
  if (runningReceptionOf(me))
    refuse('当前正在接待中', 'AI-WIFI-10000')
  if (model === '1' && !badge.onlineStatus)
    refuse('工牌不在线')
  beginReception(me)
  return null
})

answer(stopVisitAudio, (_, me) => {
  endReception(runningReceptionOf(me) ?? refuse('当前没有进行中的接待', 'AI-WIFI-10001'))
  return null
})

for (const notice of [msgNoConnote, msgOpenBluetoothError, msgCloseBluetoothError, reportNoAudio])
  answer(notice, () => null)

/** A phone recording belongs to the project in which it was begun, even if the user has changed the project since. */
answer(appUploadApi, ({ recordTime, duration, fileUrl, ...begun }, { userId, person, ...here }) => {
  const { estateId = here.estateId } = begun
  if (!person.posts.some(({ estates }) => estates.some(estate => estate.estateId === estateId)))
    refuse('没有进入该项目的权限')
  // A phone that got no answer reports its recording again.
  if (recordings.some(({ url }) => url === fileUrl))
    return null
  const startTime = toTime(recordTime)
  const audioName = `手机录音 ${fromDate(startTime, 'MM-dd hh:mm')}`
  const source = { estateId, url: fileUrl, duration, status: 1, transcriptList: [] }
  const arrived = createRecording(newId(), audioName, userId, startTime, source)
  addRecording(arrived)
  setTimeout(transcribe, TRANSCRIPTION_MS, arrived).unref()
  return null
})

const lists = [
  { one: fetchIgnoreAudioApi, all: fetchIgnoreAudioAllApi, source: 'manager' },
  { one: ignoreReceive, all: ignoreAllReceive, source: 'relay' },
] as const

for (const { one, all, source } of lists) {
  answer(one, ({ id }, me) => {
    const own = waitingOf(me, source)
    removeWaiting(entry => entry.id === id && own.includes(entry))
    return null
  })
  answer(all, (_, me) => {
    const own = waitingOf(me, source)
    removeWaiting(entry => own.includes(entry))
    return null
  })
}

answer(fetchVisitAudioPageApi, (paging, me) => pageOf(waitingOf(me, 'manager'), paging, ({ reception, source, ...entry }) => entry))

answer(isMinglue, (_, { estateId }) => badges.some(badge => badge.provider === 'minglue' && badge.estateId === estateId))
answer(hasApiExport, () => false)
