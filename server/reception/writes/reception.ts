import { fetchRemindCloseApi, fetchRemindOpenApi, fetchRemindReconnectApi, managerEnd, managerStart } from '@/api/console'
import { reportNoAudio } from '@/api/report'
import { cancelVisiteTop, finishReceive, getVisiteTop, ignoreAllReceive, ignoreReceive, lastReceive, manualStartReceive, receiveList, runningReceive, updateReceiveTime, visiteTop } from '@/api/virtualVisit'
import { fetchAudioFailApi, fetchIgnoreAudioAllApi, fetchIgnoreAudioApi, fetchVisitAudioPageApi, msgCloseBluetoothError, msgNoConnote, msgOpenBluetoothError, startVisitAudio, stopVisitAudio } from '@/api/visitManager'
import { changes, manager, reads } from '../../core/writes'

const sale = { id: '', saleId: '102' }
const page = { path: '/plapp-aicard/receive/index', params: '' }

export default [
  changes(managerStart, sale, { by: manager }),
  changes(managerEnd, sale, { by: manager }),
  ...[fetchRemindOpenApi, fetchRemindCloseApi, fetchRemindReconnectApi].map(reminder => changes(reminder, { userId: '103' }, { by: manager })),
  changes(updateReceiveTime, async (ask) => {
    const { id, startVisitTime } = (await ask(lastReceive))!
    return { id, endTime: startVisitTime }
  }),
  changes(finishReceive, async (ask) => {
    await ask(manualStartReceive)
    return { id: (await ask(runningReceive))!.id! }
  }),
  changes(fetchAudioFailApi, async ask => ({ virtuallyId: (await ask(lastReceive))!.id, type: 1 })),
  changes(manualStartReceive, undefined, { open: 'anyone' }),
  changes(stopVisitAudio, { model: 1 }, { open: 'anyone' }),
  changes(startVisitAudio, { model: 1 }, { open: 'anyone' }),
  changes(visiteTop, { ...page, type: 'PAGE', name: '开始接待', icon: '' }, { open: 'anyone' }),
  changes(cancelVisiteTop, async ask => ({ appTopUpId: (await ask(getVisiteTop, page)).data!.id })),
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
