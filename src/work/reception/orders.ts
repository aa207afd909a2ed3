import type { Order } from './states'
import { refusalOf, succeeded } from '@/api/endpoint'
import { fetchAudioFailApi, msgCloseBluetoothError, msgNoConnote, msgOpenBluetoothError, startVisitAudio, stopVisitAudio, visitAudioRunning } from '@/api/visitManager'
import { vibrate } from '@/kit/device'
import { toast } from '@/kit/feedback'
import { getBluetoothAdapterState, getRecordStatus, isDone, startRecord, stopRecord } from '@/pl-base/badge'
import { getLastConnectWifiTime } from '@/pl-base/utils/badgeStorage'
import { getEstateInfoSync, getUserInfoSync } from '@/pl-base/utils/storage'
import { openSetBlue, openSystemSetting } from '@/pl-base/utils/tools'
import { HOUR } from '@/utils/date'
import { sleep } from '@/utils/pace'
import { card, explain, happen, isReached, way } from './card'
import { connect, connectBlue, mayUseBluetooth, stay, undisturbed } from './link'
import { closeOrder, noteEnd, noteStart, openOrder } from './openOrder'
import { amends, isUndone } from './states'

const codes = { runsAlready: 'AI-WIFI-10000', runsNoMore: 'AI-WIFI-10001', notYours: 'AI-WIFI-10006' }

/** For each order: the request to the server, the command to the badge, the notice when both fail, and the request that asks support for help. */
const orders = {
  start: { ask: startVisitAudio, tell: startRecord, failed: 'recording-failed', report: msgOpenBluetoothError },
  end: { ask: stopVisitAudio, tell: stopRecord, failed: 'end-recording-failed', report: msgCloseBluetoothError },
} as const

/** The user and the project to which the badge and its reception belong. */
export const wearer = () => `${getUserInfoSync().id} ${getEstateInfoSync().id}`

async function alarm(): Promise<void> {
  for (let times = 6; times > 0 && await vibrate('long'); times--)
    await sleep(500)
}

let looks = 0

/** Asks the server for the running reception. False: it did not answer, or its answer came too late: it was asked again since, or `isWanted` says so. */
export async function readReception(isWanted = () => true): Promise<boolean> {
  const own = ++looks
  const { data: visit, ...reply } = await visitAudioRunning()
  if (!succeeded(reply) || own !== looks || !isWanted())
    return false
  happen({ type: 'told', visit })
  return true
}

/** Why the server has not carried out the last order. */
let problem = ''

/** Sends the order to the server, and tells whether it was carried out. `model`: the badge is reached over Wi-Fi (1) or Bluetooth (2). */
async function tellServer(order: Order, model: number): Promise<boolean> {
  const { code, msg } = await orders[order].ask({ model })
  if (msg && [codes.runsAlready, codes.notYours].includes(String(code)))
    toast({ title: msg, duration: 2000 })
  problem = succeeded({ code }) ? '' : refusalOf({ code, msg }) || '网络开小差～'
  if (code === codes.notYours)
    card.inControl = false
  return succeeded({ code }) || code === codes.runsAlready || code === codes.runsNoMore
}

async function overBluetooth(order: Order): Promise<boolean> {
  const whose = wearer()
  if (!await mayUseBluetooth())
    return false
  if (order === 'start')
    noteStart()
  const result = await orders[order].tell()
  if (result.code === 'DEVICE_OFFLINE')
    card.reach = 'away'
  return isDone(result) && whose === wearer() && tellServer(order, 2)
}

async function overWifi(order: Order): Promise<boolean> {
  if (await tellServer(order, 1))
    return true
  if (!card.inControl || way() === 'wifi')
    return false
  happen({ type: 'refused', order })
  happen({ type: 'ordered' })
  await connectBlue()
  return card.reach === 'bluetooth' && overBluetooth(order)
}

async function explainAway(): Promise<void> {
  const holds = () => !isReached()
  const { available, refused } = await getBluetoothAdapterState()
  if (available)
    explain({ type: 'not-connected', onPositive: reconnect, onNegative: msgNoConnote, holds })
  else
    explain(refused ? { type: 'not-allowed', onPositive: openSystemSetting, holds } : { type: 'not-started', onPositive: openSetBlue, holds })
}

export async function reconnect(): Promise<void> {
  const stays = stay()
  explain({ type: 'connecting' })
  await connect()
  if (!stays())
    return
  if (card.reach === 'away')
    return explainAway()
  await readReception(stays)
  if (card.notice?.type === 'connecting')
    card.notice = undefined
}

async function explainUndone(order: Order): Promise<void> {
  if (problem)
    toast(problem)
  const { failed, report } = orders[order]
  const holds = () => isUndone(order, card.reception)
  if (way() !== 'wifi' && isReached())
    return explain({ type: failed, onPositive: () => give(order), onNegative: report, holds })
  if (way() === 'wifi')
    explain({ type: 'dudu-event-hint', holds })
  else
    await explainAway()
  if (order === 'start')
    alarm()
}

/** Carries out an order on server and badge. A failure is explained only after both agree on whether a reception runs. */
async function carryOut(order: Order): Promise<void> {
  const whose = wearer()
  const isToldToRecord = Boolean(openOrder())
  problem = ''
  if (order === 'end')
    noteEnd(card.reception.id)
  happen({ type: 'ordered', runs: order === 'start' && card.reach === 'wifi' })
  const agreed = card.reach === 'bluetooth' ? await overBluetooth(order) : card.reach === 'wifi' && await overWifi(order)
  happen({ type: agreed ? 'agreed' : 'refused', order })
  if (whose !== wearer())
    return order === 'start' ? matchBadge() : undefined

  // The server knows when the reception began. If its last answer was lost, it also knows whether there is a reception.
  await readReception()
  // The server may need a moment until it reports a reception that it has just started.
  if (agreed && order === 'start' && isUndone(order, card.reception)) {
    happen({ type: 'agreed', order })
    await sleep(2000)
    await readReception()
  }
  if (order === 'end')
    isToldToRecord ? noteStart() : closeOrder()
  await matchBadge()
  if (card.inControl && isUndone(order, card.reception))
    await explainUndone(order)
}

/** Brings the badge in line with the reception. */
export async function matchBadge(): Promise<void> {
  const stays = stay()
  const status = card.reach === 'bluetooth' ? await getRecordStatus() : undefined
  if (!stays() || (status && !isDone(status)))
    return
  const records = status?.data === 1
  const amend = amends(card.reception, records, openOrder())
  if (amend === 'end' && isReached())
    return carryOut('end')
  if (!status)
    return
  if (amend === 'record') {
    noteStart()
    await startRecord()
  }
  else if (amend === 'stop' ? isDone(await stopRecord()) : !records) {
    closeOrder()
  }
}

const given = new Set<Order>()

/** Carries out a tap. A second tap on the same button is ignored, and an end waits for its start. `first`: over Wi-Fi, the app first asks the server whether a reception runs already. */
async function give(order: Order, first = false): Promise<void> {
  if (given.has(order))
    return
  given.add(order)
  happen({ type: 'ordered' })
  try {
    await undisturbed(async () => {
      const isStale = order === 'start' ? Date.now() - getLastConnectWifiTime() > HOUR : card.reach !== 'wifi'
      if (way() !== 'ble' && isStale)
        await connect()
      if (!first || card.reach !== 'wifi' || await isFree())
        await carryOut(order)
    })
  }
  finally {
    given.delete(order)
  }
}

async function isFree(): Promise<boolean> {
  if (await readReception())
    return card.reception.phase === 'idle'
  happen({ type: 'refused', order: 'start' })
  toast('网络开小差～')
  return false
}

export const start = () => give('start', true)
export const end = () => give('end')

/** For a reception that the server could not start or end: a notice offers another try. Before that try, the server is told that the user knows of the failure. */
export function explainFailure(): void {
  const { phase, id } = card.reception
  const [order, type, notice] = phase === 'startFailed'
    ? ['start', 1, 'consultant-recording-failed'] as const
    : ['end', 2, 'consultant-end-recording-failed'] as const
  explain({
    type: notice,
    showRemind: false,
    holds: () => card.reception.phase === phase,
    onPositive: async () => {
      if (succeeded(await fetchAudioFailApi({ virtuallyId: id, type })))
        await give(order)
    },
  })
}
