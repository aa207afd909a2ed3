import type { Me } from '../../account/sessions'
import type { Reception } from '../receptions'
import type { DeviceStatus, ReceptionRecord } from '@/api/virtualVisit'
import {
  cancelVisiteTop,
  deviceStatus,
  finishReceive,
  getDateBetween,
  getVisiteTop,
  lastReceive,
  manualStartReceive,
  receiveList,
  runningReceive,
  updateReceiveTime,
  visiteTop,
} from '@/api/virtualVisit'
import { fromDate, toTime } from '@/utils/date'
import { answer, refuse } from '../../core/http'
import { pageOf } from '../../core/paging'
import { formatTimestamp, maskedPhone } from '../../core/texts'
import { customerOf } from '../../customers/customers'
import { entranceStoreOf, entranceTo, pin, unpin } from '../../customers/entrances'
import { recordingOf } from '../../recordings/recordings'
import { badgeWornBy } from '../badges'
import { beginReception, changeEnd, pastReceptionsOf, receptionOf, recordingIdsOf, runningReceptionOf } from '../receptions'
import { visitOrderOf } from '../visitOrders'
import { endReception, waitingOf } from '../waiting'

function badgeStatusOf(me: Me): DeviceStatus {
  const badge = badgeWornBy(me)
  if (!badge)
    return 'unbind'
  if (badge.provider === 'rcrai')
    return 'device_type'
  if (badge.provider === 'dudu')
    return 'no_interconnection'
  return badge.recordUploadPattern === 'SIMULTANEITY' ? 'open_audio' : 'no_support'
}

function toReceptionRecord(reception: Reception): ReceptionRecord {
  const { id, startTime, endTime } = reception
  const visit = visitOrderOf(reception)
  const { name = '', phone = '', gender = 0, avatar } = customerOf(visit?.customerId ?? '') ?? {}
  const mateAudioIds = recordingIdsOf(reception)
  return {
    id,
    startVisitTime: formatTimestamp(startTime),
    endVisitTime: endTime ? formatTimestamp(endTime) : undefined,
    mateVisitId: visit?.id ?? '0',
    customerInfo: name ? { name, phone: maskedPhone(phone), gender, customerAvatar: avatar } : undefined,
    mateAudioIds,
    duration: mateAudioIds.reduce((sum, id) => sum + recordingOf(id)!.duration, 0),
    sn: badgeWornBy(reception)?.deviceNo,
    audioName: '',
    mateAudioId: mateAudioIds[0] ?? '0',
  }
}

answer(deviceStatus, (_, me) => ({ type: badgeStatusOf(me) }))

answer(runningReceive, (_, me) => {
  const running = runningReceptionOf(me)
  return running ? toReceptionRecord(running) : {}
})

answer(lastReceive, (_, me) => {
  const [last] = pastReceptionsOf(me)
  return last ? toReceptionRecord(last) : null
})

answer(getDateBetween, ({ startTime, endTime }, me) => {
  const [from, to] = [toTime(startTime), toTime(endTime)]
  const between = pastReceptionsOf(me).filter(reception => reception.startTime >= from && reception.startTime <= to)
  return [...new Set(between.map(reception => fromDate(reception.startTime, 'yyyy-MM-dd')))].sort()
})

answer(manualStartReceive, (_, me) => {
  if (badgeStatusOf(me) !== 'open_audio')
    refuse('当前工牌不支持开始接待')
  if (runningReceptionOf(me))
    refuse('当前正在接待中')
  beginReception(me)
  return null
})

function receptionFor(me: Me, id: string) {
  const reception = receptionOf(id)
  return reception?.userId === me.userId && reception.estateId === me.estateId ? reception : refuse('该接待不存在')
}

answer(finishReceive, ({ id }, me) => {
  const reception = receptionFor(me, id)
  if (reception !== runningReceptionOf(me))
    refuse('当前没有进行中的接待')
  endReception(reception)
  return null
})

/** The end can only be moved to an earlier time: this is for receptions that were ended too late. */
answer(updateReceiveTime, ({ id, endTime }, me) => {
  const reception = receptionFor(me, id)
  const end = toTime(endTime)
  if (!reception.endTime || !(end >= reception.startTime && end <= reception.endTime))
    refuse('结束时间须在本次接待的起止时间内')
  changeEnd(reception, end)
  return null
})

answer(receiveList, ({ status, ...paging }, me) => status === 0
  ? pageOf(waitingOf(me, 'relay'), paging, ({ reception, source, ...entry }) => ({ ...toReceptionRecord(reception), ...entry }))
  : pageOf(pastReceptionsOf(me), paging, toReceptionRecord))

answer(getVisiteTop, ({ path }, me) => {
  const entrance = entranceTo(me, path)
  return entrance ? { id: entrance.id, ifHidden: entrance.place !== 'pinTopUps' } : null
})

answer(visiteTop, (entrance, me) => {
  pin(me, entrance)
  return null
})

answer(cancelVisiteTop, ({ appTopUpId }, me) => {
  unpin(entranceStoreOf(me).entrances.find(({ id }) => id === appTopUpId) ?? refuse('该入口不存在'))
  return null
})
