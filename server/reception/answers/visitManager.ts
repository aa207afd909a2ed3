import { reportNoAudio } from '@/api/report'
import { ignoreAllReceive, ignoreReceive, isMinglue } from '@/api/virtualVisit'
import {
  deviceProvide,
  fetchIgnoreAudioAllApi,
  fetchIgnoreAudioApi,
  fetchVisitAudioPageApi,
  managerWifiStatus,
  msgCloseBluetoothError,
  msgNoConnote,
  msgOpenBluetoothError,
  startVisitAudio,
  stopVisitAudio,
  visitAudioRunning,
} from '@/api/visitManager'
import { answer, refuse } from '../../core/http'
import { pageOf } from '../../core/paging'
import { formatTimestamp } from '../../core/texts'
import { badges, badgeWornBy } from '../badges'
import { beginReception, currentReceptionOf, runningReceptionOf } from '../receptions'
import { endReception, removeWaiting, waitingOf } from '../waiting'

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

answer(stopVisitAudio, ({ model }, me) => {
  const reception = runningReceptionOf(me) ?? refuse('当前没有进行中的接待', 'AI-WIFI-10001')
  if (model === '1' && badgeWornBy(me)?.onlineStatus === 0)
    refuse('工牌不在线')
  endReception(reception)
  return null
})

for (const notice of [msgNoConnote, msgOpenBluetoothError, msgCloseBluetoothError, reportNoAudio])
  answer(notice, () => null)

const lists = [
  { one: fetchIgnoreAudioApi, all: fetchIgnoreAudioAllApi, source: 'manager' },
  { one: ignoreReceive, all: ignoreAllReceive, source: 'relay' },
] as const

for (const { one, all, source } of lists) {
  answer(one, ({ id }, me) => {
    const waiting = waitingOf(me, source)
    removeWaiting(entry => entry.id === id && waiting.includes(entry))
    return null
  })
  answer(all, (_, me) => {
    const waiting = waitingOf(me, source)
    removeWaiting(entry => waiting.includes(entry))
    return null
  })
}

answer(fetchVisitAudioPageApi, (paging, me) => pageOf(waitingOf(me, 'manager'), paging, ({ reception, source, ...entry }) => entry))

answer(isMinglue, (_, { estateId }) => badges.some(badge => badge.provider === 'minglue' && badge.estateId === estateId))
