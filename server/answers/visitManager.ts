import type { Me } from '../world/sessions'
import { hasApiExport, ignoreAllReceive, ignoreReceive, isMinglue, receiveList } from '@/api/virtualVisit'
import { appUploadApi, deviceProvide, fetchAudioFailApi, fetchIgnoreAudioAllApi, fetchIgnoreAudioApi, fetchVisitAudioPageApi, managerEnd, managerStart, managerWifiStatus, msgCloseBluetoothError, msgNoConnote, msgOpenBluetoothError, reportNoAudio, startVisitAudio, stopVisitAudio, visitAudioRunning } from '@/api/visitManager'
import { fromDate, toTime } from '@/utils/date'
import { answer, newId, refuse } from '../http'
import { pageOf } from '../paging'
import { badges } from '../world/badges'
import { addRecording } from '../world/models'
import { isManager, isReceptionist, personOf } from '../world/people'
import { endReception, ignore, receptionOf, runningOf, startReception, waitingOf } from '../world/receptions'
import { recording } from '../world/recordings'

const badgeOf = ({ userId, estateId }: Me) => badges.find(badge => badge.userId === userId && badge.estateId === estateId)

answer(deviceProvide, (_, me) => {
  const { deviceNo: sn, provider, recordUploadPattern, deviceCategoryCode } = badgeOf(me) ?? {}
  return sn ? { sn, provider: provider!, recordUploadPattern: recordUploadPattern!, deviceCategoryCode: deviceCategoryCode! } : null
})

answer(managerWifiStatus, (_, me) => {
  const { onlineStatus, electricity } = badgeOf(me) ?? {}
  return onlineStatus === undefined ? null : { onlineStatus, electricity: electricity! }
})

answer(visitAudioRunning, (_, me) => {
  const running = runningOf(me)
  return running ? { id: running.id, serviceStatus: running.status, startVisitTime: fromDate(running.startTime, 'yyyy-MM-dd hh:mm:ss') } : null
})

answer(startVisitAudio, ({ model }, me) => {
  const badge = badgeOf(me) ?? refuse('您还没有绑定工牌')
  if (runningOf(me))
    refuse('当前正在接待中', 'AI-WIFI-10000')
  if (model === '1' && !badge.onlineStatus)
    refuse('工牌不在线')
  startReception(me)
  return null
})

answer(stopVisitAudio, (_, me) => {
  endReception(runningOf(me) ?? refuse('当前没有进行中的接待', 'AI-WIFI-10001'))
  return null
})

/** The consultant's place in the project that the manager or the reception desk is in. */
function consultantFor(me: Me, saleId: string) {
  const whose = { userId: saleId, estateId: me.estateId }
  const worksHere = personOf(saleId)?.posts.some(({ estates }) => estates.some(({ estateId }) => estateId === me.estateId))
  return worksHere && (isManager(me) || isReceptionist(me) || saleId === me.userId) ? whose : refuse('没有该销售顾问的权限')
}

answer(managerStart, ({ saleId, startVisitTime }, me) => {
  const whose = consultantFor(me, saleId)
  if (runningOf(whose))
    refuse('当前正在接待中')
  startReception(whose, toTime(startVisitTime) || undefined)
  return null
})

answer(managerEnd, ({ saleId }, me) => {
  endReception(runningOf(consultantFor(me, saleId)) ?? refuse('当前没有进行中的接待'))
  return null
})

answer(fetchAudioFailApi, ({ virtuallyId, type }, me) => {
  const reception = receptionOf(virtuallyId) ?? refuse('没有该接待')
  consultantFor(me, reception.userId)
  reception.status = type === '1' ? 2 : 1
  return null
})

for (const notice of [msgNoConnote, msgOpenBluetoothError, msgCloseBluetoothError, reportNoAudio])
  answer(notice, () => null)

/** It belongs to the project in which it was begun, wherever the user is by now. */
answer(appUploadApi, ({ recordTime, duration, fileUrl, ...begun }, { userId, person, ...here }) => {
  const { estateId = here.estateId } = begun
  if (!person.posts.some(({ estates }) => estates.some(estate => estate.estateId === estateId)))
    refuse('没有该项目的权限')
  const startTime = toTime(recordTime)
  addRecording(recording(newId(), `手机录音 ${fromDate(startTime, 'MM-dd hh:mm')}`, userId, startTime, { estateId, url: fileUrl, duration, status: 1, transcriptList: [] }))
  return null
})

const lists = [
  { page: fetchVisitAudioPageApi, one: fetchIgnoreAudioApi, all: fetchIgnoreAudioAllApi, source: 'manager' },
  { page: receiveList, one: ignoreReceive, all: ignoreAllReceive, source: 'relay' },
] as const

for (const { page, one, all, source } of lists) {
  answer(page as typeof fetchVisitAudioPageApi, (paging, me) => pageOf(waitingOf(me, source), paging, ({ userId, estateId, source, ...entry }) => entry))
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

answer(isMinglue, (_, { estateId }) => badges.some(badge => badge.provider === 'minglue' && badge.estateId === estateId))
answer(hasApiExport, () => false)
