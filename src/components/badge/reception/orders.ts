import type { Order } from './states'
import { succeeded } from '@/api/endpoint'
import { fetchAudioFailApi, msgCloseBluetoothError, msgNoConnote, msgOpenBluetoothError, startVisitAudio, stopVisitAudio, visitAudioRunning } from '@/api/visitManager'
import { vibrate } from '@/kit/device'
import { toast } from '@/kit/feedback'
import { getRecordStatus, isDone, startRecord, stopRecord } from '@/pl-base/badge'
import { getLastConnectWifiTime } from '@/pl-base/utils/badgeStorage'
import { getEstateInfoSync, getUserInfoSync } from '@/pl-base/utils/storage'
import { sleep } from '@/utils/pace'
import { card, explain, happen, way } from './card'
import { connect, connectBlue, mayUseBluetooth, stay, undisturbed } from './link'
import { closeOrder, noteEnd, noteStart, openOrder } from './openOrder'
import { amends } from './states'

const HOUR = 3600000
const codes = { runsAlready: 'AI-WIFI-10000', runsNoMore: 'AI-WIFI-10001', notYours: 'AI-WIFI-10006' }

/** The two orders, and what is said when neither the server nor the badge carries one out. */
const orders = {
  start: { ask: startVisitAudio, tell: startRecord, failed: 'recording-failed', report: msgOpenBluetoothError },
  end: { ask: stopVisitAudio, tell: stopRecord, failed: 'end-recording-failed', report: msgCloseBluetoothError },
} as const

/** Whose reception it is. */
export const wearer = () => `${getUserInfoSync().id} ${getEstateInfoSync().id}`

async function alarm(): Promise<void> {
  for (let times = 6; times > 0 && await vibrate('long'); times--)
    await sleep(500)
}

/** The reception as the server sees it. False: it did not answer, or nobody waits for it any more. */
export async function readReception(isWanted = () => true): Promise<boolean> {
  const { data: visit, ...reply } = await visitAudioRunning()
  if (!succeeded(reply) || !isWanted())
    return false
  happen({ type: 'told', visit })
  return true
}

/** Whether the server carries it out; `model` tells how the badge is reached. */
async function tellServer(order: Order, model: number): Promise<boolean> {
  const { code, msg } = await orders[order].ask({ model })
  if (msg && [codes.runsAlready, codes.notYours].includes(String(code)))
    toast({ title: msg, duration: 2000 })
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
    card.reach = 0
  return isDone(result) && whose === wearer() && tellServer(order, 2)
}

async function overWifi(order: Order): Promise<boolean> {
  if (await tellServer(order, 1))
    return true
  if (!card.inControl)
    return false
  if (way() === 'wifi') {
    explain({ type: 'dudu-event-hint' })
  }
  else {
    happen({ type: 'refused', order })
    happen({ type: 'ordered' })
    await connectBlue()
    if (card.reach === 2)
      return overBluetooth(order)
    explainNoLink()
  }
  if (order === 'start')
    alarm()
  return false
}

export const explainNoLink = () => explain({ type: 'not-connected', onPositive: reconnect, onNegative: msgNoConnote })

export async function reconnect(): Promise<void> {
  const stays = stay()
  card.notice = { type: 'connecting' }
  await connect()
  if (!stays())
    return
  if (card.reach === 0)
    return explainNoLink()
  await readReception(stays)
  if (card.notice?.type === 'connecting')
    card.notice = undefined
}

/** Until server and badge both know, or both do not. */
async function carryOut(order: Order): Promise<void> {
  const { failed, report } = orders[order]
  const whose = wearer()
  const isToldToRecord = Boolean(openOrder())
  if (order === 'end')
    noteEnd(card.reception.id)
  happen({ type: 'ordered', runs: order === 'start' && card.reach === 1 })
  const agreed = card.reach === 2 ? await overBluetooth(order) : card.reach === 1 && await overWifi(order)
  happen({ type: agreed ? 'agreed' : 'refused', order })
  if (whose !== wearer())
    return order === 'start' ? settle() : undefined

  // The server knows the reception's start, and after a lost answer whether there is one.
  await readReception()
  if (order === 'end')
    isToldToRecord ? noteStart() : closeOrder()
  await settle()
  const isUndone = card.reception.phase === (order === 'start' ? 1 : 2)
  if (isUndone && card.inControl && way() !== 'wifi' && card.reach > 0)
    explain({ type: failed, onPositive: () => give(order), onNegative: report })
}

/** Brings the badge in line with the reception. */
export async function settle(): Promise<void> {
  const stays = stay()
  const status = card.reach === 2 ? await getRecordStatus() : undefined
  if (!stays() || (status && !isDone(status)))
    return
  const records = status?.data === 1
  const amend = amends(card.reception, records, openOrder())
  if (amend === 'end' && card.reach > 0)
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

/** A second tap orders nothing, and an end waits for its start to settle. `first` sees whether somebody else has started a reception meanwhile. */
async function give(order: Order, first = false): Promise<void> {
  if (given.has(order))
    return
  given.add(order)
  happen({ type: 'ordered' })
  try {
    await undisturbed(async () => {
      const isStale = order === 'start' ? Date.now() - getLastConnectWifiTime() > HOUR : card.reach !== 1
      if (way() !== 'ble' && isStale)
        await connect()
      if (!first || card.reach !== 1 || await isFree())
        await carryOut(order)
    })
  }
  finally {
    given.delete(order)
  }
}

async function isFree(): Promise<boolean> {
  if (await readReception())
    return card.reception.phase === 1
  happen({ type: 'refused', order: 'start' })
  toast('网络开小差～')
  return false
}

export const start = () => give('start', true)
export const end = () => give('end')

/** The server could not start (5) or end (6) a reception: it hears that the user knows, and is asked again. */
export function explainFailure(): void {
  const { phase, id } = card.reception
  explain({
    type: phase === 5 ? 'consultant-recording-failed' : 'consultant-end-recording-failed',
    showRemind: false,
    onPositive: async () => {
      if (succeeded(await fetchAudioFailApi({ virtuallyId: id, type: phase - 4 })))
        await give(phase === 5 ? 'start' : 'end')
    },
  })
}
