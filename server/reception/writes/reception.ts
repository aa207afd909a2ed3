import type { ConsultantKey } from '../receptions'
import { fetchRemindCloseApi, fetchRemindOpenApi, fetchRemindReconnectApi, managerEnd, managerStart } from '@/api/console'
import { reportNoAudio } from '@/api/report'
import {
  cancelVisiteTop,
  finishReceive,
  getVisiteTop,
  ignoreAllReceive,
  ignoreReceive,
  lastReceive,
  manualStartReceive,
  receiveList,
  updateReceiveTime,
  visiteTop,
} from '@/api/virtualVisit'
import { fetchAudioFailApi, fetchIgnoreAudioAllApi, fetchIgnoreAudioApi, fetchVisitAudioPageApi, msgCloseBluetoothError, msgNoConnote, msgOpenBluetoothError, startVisitAudio, stopVisitAudio } from '@/api/visitManager'
import { HOUR } from '@/utils/date'
import { formatTimestamp } from '../../core/texts'
import { changes, manager, reads } from '../../core/writes'
import { beginReception } from '../receptions'
import { endReception } from '../waiting'

const sale = { id: '', saleId: '102' }
const page = { path: '/plapp-aicard/receive/index', params: '' }
const top = { ...page, type: 'PAGE', name: '开始接待', icon: '' } as const

const [chen, zhou] = ['101', '102'].map(userId => ({ userId, estateId: '501' })) as [ConsultantKey, ConsultantKey]
/** A reception begins only while no other one is running. */
function free<In>(consultant: ConsultantKey, input: In) {
  return () => {
    endReception(beginReception(consultant))
    return input
  }
}
/** A reception ends only while it is running. */
function receiving<In>(consultant: ConsultantKey, input: In) {
  return () => {
    beginReception(consultant)
    return input
  }
}

export default [
  changes(managerStart, free(zhou, sale), { by: manager }),
  changes(managerEnd, receiving(zhou, sale), { by: manager }),
  ...[fetchRemindOpenApi, fetchRemindCloseApi, fetchRemindReconnectApi].map(reminder => changes(reminder, { userId: '103' }, { by: manager })),
  changes(updateReceiveTime, () => {
    const reception = beginReception(chen, Date.now() - HOUR)
    endReception(reception)
    return { id: reception.id, endTime: formatTimestamp(reception.startTime) }
  }),
  changes(finishReceive, () => ({ id: beginReception(chen).id })),
  changes(fetchAudioFailApi, async ask => ({ virtuallyId: (await ask(lastReceive))!.id, type: 1 })),
  changes(manualStartReceive, free(chen, undefined), { open: 'anyone' }),
  changes(stopVisitAudio, receiving(chen, { model: 1 }), { open: 'anyone' }),
  changes(startVisitAudio, free(chen, { model: 1 }), { open: 'anyone' }),
  changes(visiteTop, top, { open: 'anyone' }),
  changes(cancelVisiteTop, async (ask) => {
    await ask(visiteTop, top)
    return { appTopUpId: (await ask(getVisiteTop, page)).data!.id }
  }),
  changes(fetchIgnoreAudioApi, { id: '1' }, { open: 'anyone' }),
  changes(fetchIgnoreAudioAllApi, undefined, { open: 'anyone' }),
  changes(ignoreReceive, { id: '1' }, { open: 'anyone' }),
  changes(ignoreAllReceive, undefined, { open: 'anyone' }),
]

export const reading = reads(
  msgCloseBluetoothError,
  msgNoConnote,
  msgOpenBluetoothError,
  reportNoAudio,
  receiveList,
  fetchVisitAudioPageApi,
  getVisiteTop,
)
