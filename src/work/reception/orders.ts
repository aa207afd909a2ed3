import type { Order } from './states'
import { getRefusalReason, succeeded } from '@/api/endpoint'
import { fetchAudioFailApi, msgCloseBluetoothError, msgNoConnote, msgOpenBluetoothError, startVisitAudio, stopVisitAudio, visitAudioRunning } from '@/api/visitManager'
import { vibrate } from '@/kit/device'
import { toast } from '@/kit/feedback'
import { getBluetoothAdapterState, getRecordStatus, isDone, startRecord, stopRecord } from '@/pl-base/badge'
import { getLastConnectWifiTime } from '@/pl-base/utils/badgeStorage'
import { getEstateInfoSync, getUserInfoSync } from '@/pl-base/utils/storage'
import { openSetBlue, openSystemSetting } from '@/pl-base/utils/tools'
import { HOUR } from '@/utils/date'
import { sleep } from '@/utils/pace'
import { checkBluetooth, connect, connectBluetooth, rememberConnection, runAndRelease } from './badgeConnection'
import { badgeState, getControlMode, isBadgeConnected, showNotice, updateReception } from './badgeState'
import { getOpenOrder, removeOpenOrder, saveEndOrder, saveStartOrder } from './openOrder'
import { findCorrection, hasNoEffect } from './states'

const codes = { runsAlready: 'AI-WIFI-10000', runsNoMore: 'AI-WIFI-10001', notYours: 'AI-WIFI-10006' }

/** For each order: the request to the server, the command to the badge, the notice when both fail, and the request that asks support for help. */
const orders = {
  start: { request: startVisitAudio, command: startRecord, failed: 'recording-failed', report: msgOpenBluetoothError },
  end: { request: stopVisitAudio, command: stopRecord, failed: 'end-recording-failed', report: msgCloseBluetoothError },
} as const

/** The user and the project to which the badge and its reception belong. */
export const getBadgeOwner = () => `${getUserInfoSync().id} ${getEstateInfoSync().id}`

async function alarm(): Promise<void> {
  for (let times = 6; times > 0 && await vibrate('long'); times--)
    await sleep(500)
}

let lastRequestId = 0

/** Asks the server for the running reception. Returns false if the server did not answer, or if the answer is outdated: there is a newer request, or `isWanted` returns false. */
export async function readReception(isWanted = () => true): Promise<boolean> {
  const requestId = ++lastRequestId
  const { data: visit, ...reply } = await visitAudioRunning()
  if (!succeeded(reply) || requestId !== lastRequestId || !isWanted())
    return false
  updateReception({ type: 'told', visit })
  return true
}

/** Why the server has not carried out the last order. */
let lastServerError = ''

/** Sends the order to the server, and returns whether it was carried out. `model`: the badge is reached over Wi-Fi (1) or Bluetooth (2). */
async function sendToServer(order: Order, model: number): Promise<boolean> {
  const { code, msg } = await orders[order].request({ model })
  if (msg && [codes.runsAlready, codes.notYours].includes(String(code)))
    toast({ title: msg, duration: 2000 })
  lastServerError = succeeded({ code }) ? '' : getRefusalReason({ code, msg }) || '网络开小差～'
  if (code === codes.notYours)
    badgeState.isControllable = false
  return succeeded({ code }) || code === codes.runsAlready || code === codes.runsNoMore
}

async function sendOverBluetooth(order: Order): Promise<boolean> {
  const owner = getBadgeOwner()
  if (!await checkBluetooth())
    return false
  if (order === 'start')
    saveStartOrder()
  const result = await orders[order].command()
  if (result.code === 'DEVICE_OFFLINE')
    badgeState.connection = 'away'
  return isDone(result) && owner === getBadgeOwner() && sendToServer(order, 2)
}

async function sendOverWifi(order: Order): Promise<boolean> {
  if (await sendToServer(order, 1))
    return true
  if (!badgeState.isControllable || getControlMode() === 'wifi')
    return false
  updateReception({ type: 'refused', order })
  updateReception({ type: 'ordered' })
  await connectBluetooth()
  return badgeState.connection === 'bluetooth' && sendOverBluetooth(order)
}

async function explainDisconnected(): Promise<void> {
  const isStillValid = () => !isBadgeConnected()
  const { available, refused } = await getBluetoothAdapterState()
  if (available)
    showNotice({ type: 'not-connected', onPositive: reconnect, onNegative: msgNoConnote, isStillValid })
  else
    showNotice(refused ? { type: 'not-allowed', onPositive: openSystemSetting, isStillValid } : { type: 'not-started', onPositive: openSetBlue, isStillValid })
}

export async function reconnect(): Promise<void> {
  const isSameConnection = rememberConnection()
  showNotice({ type: 'connecting' })
  await connect()
  if (!isSameConnection())
    return
  if (badgeState.connection === 'away')
    return explainDisconnected()
  await readReception(isSameConnection)
  if (badgeState.notice?.type === 'connecting')
    badgeState.notice = undefined
}

async function explainNoEffect(order: Order): Promise<void> {
  if (lastServerError)
    toast(lastServerError)
  const { failed, report } = orders[order]
  const isStillValid = () => hasNoEffect(order, badgeState.reception)
  if (getControlMode() !== 'wifi' && isBadgeConnected())
    return showNotice({ type: failed, onPositive: () => handleOrder(order), onNegative: report, isStillValid })
  if (getControlMode() === 'wifi')
    showNotice({ type: 'dudu-event-hint', isStillValid })
  else
    await explainDisconnected()
  if (order === 'start')
    alarm()
}

/** Carries out an order on server and badge. A failure is explained only after both agree on whether a reception runs. */
async function executeOrder(order: Order): Promise<void> {
  const owner = getBadgeOwner()
  const isToldToRecord = Boolean(getOpenOrder())
  lastServerError = ''
  if (order === 'end')
    saveEndOrder(badgeState.reception.id)
  updateReception({ type: 'ordered', runs: order === 'start' && badgeState.connection === 'wifi' })
  const agreed = badgeState.connection === 'bluetooth' ? await sendOverBluetooth(order) : badgeState.connection === 'wifi' && await sendOverWifi(order)
  updateReception({ type: agreed ? 'agreed' : 'refused', order })
  if (owner !== getBadgeOwner())
    return order === 'start' ? syncBadge() : undefined

  // The server knows when the reception began. If its last answer was lost, it also knows whether there is a reception.
  await readReception()
  // The server may need a moment until it reports a reception that it has just started.
  if (agreed && order === 'start' && hasNoEffect(order, badgeState.reception)) {
    updateReception({ type: 'agreed', order })
    await sleep(2000)
    await readReception()
  }
  if (order === 'end')
    isToldToRecord ? saveStartOrder() : removeOpenOrder()
  await syncBadge()
  if (badgeState.isControllable && hasNoEffect(order, badgeState.reception))
    await explainNoEffect(order)
}

/** Makes the badge start or stop recording, if it does not match the reception. Also repeats an order to end the reception, if it was interrupted. */
export async function syncBadge(): Promise<void> {
  const isSameConnection = rememberConnection()
  const status = badgeState.connection === 'bluetooth' ? await getRecordStatus() : undefined
  if (!isSameConnection() || (status && !isDone(status)))
    return
  const isRecording = status?.data === 1
  const correction = findCorrection(badgeState.reception, isRecording, getOpenOrder())
  if (correction === 'end' && isBadgeConnected())
    return executeOrder('end')
  if (!status)
    return
  if (correction === 'record') {
    saveStartOrder()
    await startRecord()
  }
  else if (correction === 'stop' ? isDone(await stopRecord()) : !isRecording) {
    removeOpenOrder()
  }
}

const activeOrders = new Set<Order>()

/** Carries out the order of a tap. A second tap on the same button is ignored, and the end of a reception waits until its start is carried out. `checkFirst`: over Wi-Fi, the app first asks the server whether a reception runs already. */
async function handleOrder(order: Order, checkFirst = false): Promise<void> {
  if (activeOrders.has(order))
    return
  activeOrders.add(order)
  updateReception({ type: 'ordered' })
  try {
    await runAndRelease(async () => {
      const isStale = order === 'start' ? Date.now() - getLastConnectWifiTime() > HOUR : badgeState.connection !== 'wifi'
      if (getControlMode() !== 'ble' && isStale)
        await connect()
      if (!checkFirst || badgeState.connection !== 'wifi' || await checkBeforeStart())
        await executeOrder(order)
    })
  }
  finally {
    activeOrders.delete(order)
  }
}

async function checkBeforeStart(): Promise<boolean> {
  if (await readReception())
    return badgeState.reception.phase === 'idle'
  updateReception({ type: 'refused', order: 'start' })
  toast('网络开小差～')
  return false
}

export const start = () => handleOrder('start', true)
export const end = () => handleOrder('end')

/** For a reception that the server could not start or end: a notice offers another try. Before this try, the app tells the server that the user knows about the failure. */
export function explainFailure(): void {
  const { phase, id } = badgeState.reception
  const [order, type, notice] = phase === 'startFailed'
    ? ['start', 1, 'consultant-recording-failed'] as const
    : ['end', 2, 'consultant-end-recording-failed'] as const
  showNotice({
    type: notice,
    showRemind: false,
    isStillValid: () => badgeState.reception.phase === phase,
    onPositive: async () => {
      if (succeeded(await fetchAudioFailApi({ virtuallyId: id, type })))
        await handleOrder(order)
    },
  })
}
