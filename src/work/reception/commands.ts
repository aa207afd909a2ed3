import type { Command } from './states'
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
import { checkBluetooth, connect, connectBluetooth, isBadgeShown, rememberConnection, runAndRelease } from './badgeConnection'
import { badgeState, getControlMode, isBadgeConnected, showNotice, updateReception } from './badgeState'
import { getOpenCommand, removeOpenCommand, saveEndCommand, saveStartCommand } from './openCommand'
import { findCorrection, hasNoEffect } from './states'

const codes = { runsAlready: 'AI-WIFI-10000', runsNoMore: 'AI-WIFI-10001', notYours: 'AI-WIFI-10006' }

/** For each command: the request to the server, the call to the badge, the notice when both fail, and the request that asks support for help. */
const commands = {
  start: { request: startVisitAudio, callBadge: startRecord, failed: 'recording-failed', report: msgOpenBluetoothError },
  end: { request: stopVisitAudio, callBadge: stopRecord, failed: 'end-recording-failed', report: msgCloseBluetoothError },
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

/** Why the server has not carried out the last command. */
let lastServerError = ''

/** Sends the command to the server, and returns whether it was carried out. `model`: the badge is reached over Wi-Fi (1) or Bluetooth (2). */
async function sendToServer(command: Command, model: number): Promise<boolean> {
  const { code, msg } = await commands[command].request({ model })
  if (msg && [codes.runsAlready, codes.notYours].includes(String(code)))
    toast({ title: msg, duration: 2000 })
  lastServerError = succeeded({ code }) ? '' : getRefusalReason({ code, msg }) || '网络开小差～'
  if (code === codes.notYours)
    badgeState.isControllable = false
  return succeeded({ code }) || code === codes.runsAlready || code === codes.runsNoMore
}

async function sendOverBluetooth(command: Command): Promise<boolean> {
  const owner = getBadgeOwner()
  if (!await checkBluetooth())
    return false
  if (command === 'start')
    saveStartCommand()
  const result = await commands[command].callBadge()
  if (result.code === 'DEVICE_OFFLINE')
    badgeState.connection = 'away'
  return isDone(result) && owner === getBadgeOwner() && sendToServer(command, 2)
}

async function sendOverWifi(command: Command): Promise<boolean> {
  if (await sendToServer(command, 1))
    return true
  if (!badgeState.isControllable || getControlMode() === 'wifi')
    return false
  updateReception({ type: 'refused', command })
  updateReception({ type: 'commanded' })
  await connectBluetooth()
  return badgeState.connection === 'bluetooth' && sendOverBluetooth(command)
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
  if (!isBadgeConnected())
    return explainDisconnected()
  await readReception(isSameConnection)
  if (badgeState.notice?.type === 'connecting')
    badgeState.notice = undefined
}

async function explainNoEffect(command: Command): Promise<void> {
  if (lastServerError)
    toast(lastServerError)
  const { failed, report } = commands[command]
  const { id } = badgeState.reception
  /** Meanwhile, the front desk may have ended this reception and begun the next one, which the notice must not end. The id is empty if the server has not reported the reception yet. */
  const isStillValid = () => (!id || badgeState.reception.id === id) && hasNoEffect(command, badgeState.reception)
  const showFailure = () => showNotice({ type: failed, onPositive: () => handleCommand(command), onNegative: report, isStillValid })
  if (getControlMode() !== 'wifi' && isBadgeConnected())
    return showFailure()
  if (getControlMode() === 'wifi')
    showNotice({ type: 'dudu-event-hint', isStillValid })
  // A notice about the connection closes when the badge is connected again: a user who has locked the phone or left the page would miss it.
  else if (!isBadgeShown())
    showFailure()
  else
    await explainDisconnected()
  if (command === 'start')
    alarm()
}

/** Carries out a command on server and badge. A failure is explained only after both agree on whether a reception runs. */
async function executeCommand(command: Command): Promise<void> {
  const owner = getBadgeOwner()
  const isToldToRecord = Boolean(getOpenCommand())
  lastServerError = ''
  if (command === 'end')
    saveEndCommand(badgeState.reception.id)
  updateReception({ type: 'commanded', runs: command === 'start' && badgeState.connection === 'wifi' })
  const agreed = badgeState.connection === 'bluetooth' ? await sendOverBluetooth(command) : badgeState.connection === 'wifi' && await sendOverWifi(command)
  updateReception({ type: agreed ? 'agreed' : 'refused', command })
  if (owner !== getBadgeOwner())
    return command === 'start' ? syncBadge() : undefined

  // The server knows when the reception began. If its last answer was lost, it also knows whether there is a reception.
  const isTold = await readReception()
  // The server may need a moment until it reports a reception that it has just started.
  if (agreed && command === 'start' && hasNoEffect(command, badgeState.reception)) {
    updateReception({ type: 'agreed', command })
    await sleep(2000)
    await readReception()
  }
  if (command === 'end')
    isToldToRecord ? saveStartCommand() : removeOpenCommand()
  await syncBadge(isTold)
  if (badgeState.isControllable && hasNoEffect(command, badgeState.reception))
    await explainNoEffect(command)
}

/** Makes the badge start or stop recording, if it does not match the reception. Also repeats a command to end the reception, if it was interrupted. */
export async function syncBadge(isTold = true): Promise<void> {
  const isSameConnection = rememberConnection()
  const status = badgeState.connection === 'bluetooth' ? await getRecordStatus() : undefined
  if (!isSameConnection() || (status && !isDone(status)))
    return
  const isRecording = status?.data === 1
  const correction = findCorrection(badgeState.reception, isRecording, getOpenCommand())
  if (correction === 'end' && isBadgeConnected())
    return executeCommand('end')
  if (!status) {
    // Over Wi-Fi, the server has stopped the badge. If this phone still remembered its own start, it would later stop a recording that the user has started with the badge's own switch.
    if (badgeState.connection === 'wifi' && badgeState.reception.phase === 'idle' && !getOpenCommand()?.isUnconfirmed)
      removeOpenCommand()
    return
  }
  if (correction === 'record') {
    saveStartCommand(!isTold)
    await startRecord()
  }
  else if (correction === 'stop' ? isDone(await stopRecord()) : !isRecording) {
    removeOpenCommand()
  }
}

const activeCommands = new Set<Command>()

/** Carries out the command of a tap. A second tap on the same button is ignored, and the end of a reception waits until its start is carried out. `checkFirst`: over Wi-Fi, the app first asks the server whether a reception runs already. */
async function handleCommand(command: Command, checkFirst = false): Promise<void> {
  if (activeCommands.has(command))
    return
  activeCommands.add(command)
  updateReception({ type: 'commanded' })
  try {
    await runAndRelease(async () => {
      const isStale = command === 'start' ? Date.now() - getLastConnectWifiTime() > HOUR : badgeState.connection !== 'wifi'
      // The notice about a failure also offers another try while the app still searches for the badge.
      if (!isBadgeConnected() || (getControlMode() !== 'ble' && isStale))
        await connect()
      if (!checkFirst || badgeState.connection !== 'wifi' || await checkBeforeStart())
        await executeCommand(command)
    })
  }
  finally {
    activeCommands.delete(command)
  }
}

async function checkBeforeStart(): Promise<boolean> {
  if (await readReception())
    return badgeState.reception.phase === 'idle'
  updateReception({ type: 'refused', command: 'start' })
  toast('网络开小差～')
  return false
}

export const start = () => handleCommand('start', true)
export const end = () => handleCommand('end')

/** For a reception that the server could not start or end: a notice offers another try. Before this try, the app tells the server that the user knows about the failure. */
export function explainFailure(): void {
  const { phase, id } = badgeState.reception
  const [command, type, notice] = phase === 'startFailed'
    ? ['start', 1, 'consultant-recording-failed'] as const
    : ['end', 2, 'consultant-end-recording-failed'] as const
  showNotice({
    type: notice,
    showRemind: false,
    isStillValid: () => badgeState.reception.phase === phase,
    onPositive: async () => {
      if (succeeded(await fetchAudioFailApi({ virtuallyId: id, type })))
        await handleCommand(command)
    },
  })
}
