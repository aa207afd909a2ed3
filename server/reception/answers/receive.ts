import type { Me } from '../../account/sessions'
import type { Reception } from '../receptions'
import type { DeviceStatus, ReceptionRecord } from '@/api/virtualVisit'
import { cancelVisiteTop, deviceStatus, finishReceive, getDateBetween, getVisiteTop, lastReceive, manualStartReceive, receiveList, runningReceive, updateReceiveTime, visiteTop } from '@/api/virtualVisit'
import { fromDate, toTime } from '@/utils/date'
import { answer, refuse } from '../../core/http'
import { pageOf } from '../../core/paging'
import { clock, maskedPhone } from '../../core/texts'
import { customerOf } from '../../customers/customers'
import { entranceTo, pin, shelfOf, unpin } from '../../customers/entrances'
import { recordingOf } from '../../recordings/recordings'
import { badgeWornBy } from '../badges'
import { begin, changeEnd, pastOf, receptionOf, recordingIdsOf, runningOf } from '../receptions'
import { visitOrderOf } from '../visitOrders'
import { endReception, waitingOf } from '../waiting'

function statusOf(me: Me): DeviceStatus {
  const badge = badgeWornBy(me)
  if (!badge)
    return 'unbind'
  if (badge.provider === 'rcrai')
    return 'device_type'
  if (badge.provider === 'dudu')
    return 'no_interconnection'
  return badge.recordUploadPattern === 'SIMULTANEITY' ? 'open_audio' : 'no_support'
}

function record(reception: Reception): ReceptionRecord {
  const { id, startTime, endTime } = reception
  const visit = visitOrderOf(reception)
  const { name = '', phone = '', gender = 0, avatar } = customerOf(visit?.customerId ?? '') ?? {}
  const mateAudioIds = recordingIdsOf(reception)
  return {
    id,
    startVisitTime: clock(startTime),
    endVisitTime: endTime ? clock(endTime) : undefined,
    mateVisitId: visit?.id ?? '0',
    customerInfo: name ? { name, phone: maskedPhone(phone), gender, customerAvatar: avatar } : undefined,
    mateAudioIds,
    duration: mateAudioIds.reduce((sum, id) => sum + recordingOf(id)!.duration, 0),
    sn: badgeWornBy(reception)?.deviceNo,
    audioName: '',
    mateAudioId: mateAudioIds[0] ?? '0',
  }
}

answer(deviceStatus, (_, me) => ({ type: statusOf(me) }))

answer(runningReceive, (_, me) => {
  const running = runningOf(me)
  return running ? record(running) : {}
})

answer(lastReceive, (_, me) => {
  const [last] = pastOf(me)
  return last ? record(last) : null
})

answer(getDateBetween, ({ startTime, endTime }, me) => {
  const between = pastOf(me).filter(reception => reception.startTime >= toTime(startTime) && reception.startTime <= toTime(endTime))
  return [...new Set(between.map(reception => fromDate(reception.startTime, 'yyyy-MM-dd')))].sort()
})

answer(manualStartReceive, (_, me) => {
  if (statusOf(me) !== 'open_audio')
    refuse('当前工牌不支持开始接待')
  if (runningOf(me))
    refuse('当前正在接待中')
  begin(me)
  return null
})

function own(me: Me, id: string) {
  const reception = receptionOf(id)
  return reception?.userId === me.userId && reception.estateId === me.estateId ? reception : refuse('没有该接待')
}

answer(finishReceive, ({ id }, me) => {
  const reception = own(me, id)
  if (reception !== runningOf(me))
    refuse('当前没有进行中的接待')
  endReception(reception)
  return null
})

/** The end can only be moved to an earlier time: this is for receptions that were ended too late. */
answer(updateReceiveTime, ({ id, endTime }, me) => {
  const reception = own(me, id)
  const end = toTime(endTime)
  if (!reception.endTime || !(end >= reception.startTime && end <= reception.endTime))
    refuse('结束时间不正确')
  changeEnd(reception, end)
  return null
})

answer(receiveList, ({ status, ...paging }, me) => status === 0
  ? pageOf(waitingOf(me, 'relay'), paging, ({ reception, source, ...entry }) => ({ ...record(reception), ...entry }))
  : pageOf(pastOf(me), paging, record))

answer(getVisiteTop, ({ path }, me) => {
  const entrance = entranceTo(me, path)
  return entrance ? { id: entrance.id, ifHidden: entrance.place !== 'pinTopUps' } : null
})

answer(visiteTop, (entrance, me) => {
  pin(me, entrance)
  return null
})

answer(cancelVisiteTop, ({ appTopUpId }, me) => {
  unpin(shelfOf(me).entrances.find(({ id }) => id === appTopUpId) ?? refuse('该入口不存在'))
  return null
})
