import { reportNoAudio } from '@/api/report'
import { hasApiExport, ignoreAllReceive, ignoreReceive, isMinglue } from '@/api/virtualVisit'
import { appUploadApi, deviceProvide, fetchIgnoreAudioAllApi, fetchIgnoreAudioApi, fetchVisitAudioPageApi, managerWifiStatus, msgCloseBluetoothError, msgNoConnote, msgOpenBluetoothError, startVisitAudio, stopVisitAudio, visitAudioRunning } from '@/api/visitManager'
import { fromDate, toTime } from '@/utils/date'
import { answer, newId, refuse } from '../../core/http'
import { pageOf } from '../../core/paging'
import { clock } from '../../core/texts'
import { addRecording, writeDown } from '../../models/models'
import { recording, recordings } from '../../recordings/recordings'
import { badges, badgeWornBy } from '../badges'
import { begin, currentOf, runningOf } from '../receptions'
import { endReception, ignore, waitingOf } from '../waiting'

/** How long it takes to write down what was said. */
const WRITING_MS = 20000

answer(deviceProvide, (_, me) => {
  const { deviceNo: sn, provider, recordUploadPattern, deviceCategoryCode } = badgeWornBy(me) ?? {}
  return sn ? { sn, provider: provider!, recordUploadPattern: recordUploadPattern!, deviceCategoryCode: deviceCategoryCode! } : null
})

answer(managerWifiStatus, (_, me) => {
  const { onlineStatus, electricity } = badgeWornBy(me) ?? {}
  return onlineStatus === undefined ? null : { onlineStatus, electricity: electricity! }
})

answer(visitAudioRunning, (_, me) => {
  const current = currentOf(me)
  return current ? { id: current.id, serviceStatus: current.status, startVisitTime: clock(current.startTime) } : null
})

answer(startVisitAudio, ({ model }, me) => {
  const badge = badgeWornBy(me) ?? refuse('您还没有绑定工牌')
  if (runningOf(me))
    refuse('当前正在接待中', 'AI-WIFI-10000')
  if (model === '1' && !badge.onlineStatus)
    refuse('工牌不在线')
  begin(me)
  return null
})

answer(stopVisitAudio, (_, me) => {
  endReception(runningOf(me) ?? refuse('当前没有进行中的接待', 'AI-WIFI-10001'))
  return null
})

for (const notice of [msgNoConnote, msgOpenBluetoothError, msgCloseBluetoothError, reportNoAudio])
  answer(notice, () => null)

/** A phone recording belongs to the project in which it was begun, even if the user has changed the project since. */
answer(appUploadApi, ({ recordTime, duration, fileUrl, ...begun }, { userId, person, ...here }) => {
  const { estateId = here.estateId } = begun
  if (!person.posts.some(({ estates }) => estates.some(estate => estate.estateId === estateId)))
    refuse('没有该项目的权限')
  // A phone that got no answer reports its recording again.
  if (recordings.some(({ url }) => url === fileUrl))
    return null
  const startTime = toTime(recordTime)
  const audioName = `手机录音 ${fromDate(startTime, 'MM-dd hh:mm')}`
  const arrived = recording(newId(), audioName, userId, startTime, { estateId, url: fileUrl, duration, status: 1, transcriptList: [] })
  addRecording(arrived)
  setTimeout(writeDown, WRITING_MS, arrived).unref()
  return null
})

const lists = [
  { one: fetchIgnoreAudioApi, all: fetchIgnoreAudioAllApi, source: 'manager' },
  { one: ignoreReceive, all: ignoreAllReceive, source: 'relay' },
] as const

for (const { one, all, source } of lists) {
  answer(one, ({ id }, me) => {
    const own = waitingOf(me, source)
    ignore(entry => entry.id === id && own.includes(entry))
    return null
  })
  answer(all, (_, me) => {
    const own = waitingOf(me, source)
    ignore(entry => own.includes(entry))
    return null
  })
}

answer(fetchVisitAudioPageApi, (paging, me) => pageOf(waitingOf(me, 'manager'), paging, ({ reception, source, ...entry }) => entry))

answer(isMinglue, (_, { estateId }) => badges.some(badge => badge.provider === 'minglue' && badge.estateId === estateId))
answer(hasApiExport, () => false)
