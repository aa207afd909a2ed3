import type { Ref } from 'vue'
import type { Stay } from './stay'
import type { BadgeLink } from './useBadgeLink'
import type { RunningVisitState } from './useRunningVisit'
import type { BadgeNotice } from '@/components/badge/badgeNotices'
import { succeeded } from '@/api/endpoint'
import { fetchAudioFailApi, msgCloseBluetoothError, msgOpenBluetoothError, startVisitAudio, stopVisitAudio } from '@/api/visitManager'
import { vibrate } from '@/kit/device'
import { toast } from '@/kit/feedback'
import { isDone } from '@/pl-base/badge'
import { getLastConnectWifiTime } from '@/pl-base/utils/storage'
import { seep } from '@/pl-base/utils/tools'

const HOUR = 3600000
const codes = { runsAlready: 'AI-WIFI-10000', runsNoMore: 'AI-WIFI-10001', notYours: 'AI-WIFI-10006' }

/** The two orders, and what is said when neither the server nor the badge carries one out. */
const orders = {
  start: { ask: startVisitAudio, done: 2, failed: 'recording-failed', report: msgOpenBluetoothError },
  end: { ask: stopVisitAudio, done: 1, failed: 'end-recording-failed', report: msgCloseBluetoothError },
} as const
type Order = keyof typeof orders

async function alarm(): Promise<void> {
  for (let times = 6; times > 0 && await vibrate('long'); times--)
    await seep(500)
}

interface Parts {
  stay: Stay
  link: BadgeLink
  visit: RunningVisitState
  inControl: Ref<boolean>
  explain: (notice: BadgeNotice) => void
  /** The badge could not be reached at all. */
  explainNoLink: () => void
  leave: () => void
  ended: () => void
}

/** Starts and ends receptions: by the server, which reaches badges on Wi-Fi, or over Bluetooth, with the server told. */
export function useOrders({ stay: { here }, link, visit, inControl, explain, explainNoLink, leave, ended }: Parts) {
  /** Whether the server carries it out; `model` tells how the badge is reached. */
  async function tellServer(order: Order, model: number): Promise<boolean> {
    const { code, msg } = await here(orders[order].ask({ model }))
    if (succeeded({ code }) && order === 'start')
      visit.state.since = Date.now()
    if (code === codes.runsAlready) {
      toast({ title: msg!, duration: 2000 })
      await visit.read()
    }
    if (succeeded({ code }) || code === codes.runsAlready || code === codes.runsNoMore)
      return true
    if (code === codes.notYours)
      inControl.value = false
    else
      visit.readFailure()
    return false
  }

  async function orderOverBluetooth(order: Order): Promise<boolean> {
    if (!await link.mayUseBluetooth())
      return false
    const { startRecord, stopRecord } = link.ble
    const result = await here(order === 'start' ? startRecord() : stopRecord())
    if (result.code === 'DEVICE_OFFLINE')
      link.state.status = 0
    if (!isDone(result))
      return false
    const agreed = await tellServer(order, 2)
    // Nobody is recorded for a reception that the server does not know.
    if (!agreed && order === 'start')
      await here(stopRecord())
    return agreed
  }

  async function orderOverWifi(order: Order): Promise<boolean> {
    if (await tellServer(order, 1))
      return true
    if (!inControl.value)
      return false
    if (link.way() === 'wifi') {
      explain({ type: 'dudu-event-hint' })
    }
    else {
      Object.assign(visit.state, { busy: true, reception: order === 'start' ? 1 : visit.state.reception })
      await link.connectBlue()
      if (link.state.status === 2)
        return orderOverBluetooth(order)
      explainNoLink()
    }
    if (order === 'start')
      alarm()
    return false
  }

  async function carryOut(order: Order): Promise<void> {
    const { done, failed, report } = orders[order]
    const before = visit.state.reception
    visit.state.busy = true
    const isStale = order === 'start' ? Date.now() - getLastConnectWifiTime() > HOUR : link.state.status !== 1
    if (link.way() !== 'ble' && isStale)
      await link.followWifi()

    link.state.held = true
    // Over Wi-Fi the badge begins at once: the card does too, and offers no end before the server has agreed.
    if (order === 'start' && link.state.status === 1)
      Object.assign(visit.state, { reception: 2, mayEnd: false, busy: false })
    const agreed = link.state.status === 2 ? await orderOverBluetooth(order) : link.state.status === 1 && await orderOverWifi(order)
    link.state.held = false
    if (!inControl.value)
      return leave()

    if (agreed)
      Object.assign(visit.state, { reception: done, mayEnd: done === 2, since: done === 2 ? visit.state.since : 0 })
    else if (![5, 6].includes(visit.state.reception))
      visit.state.reception = before
    visit.state.busy = false
    if (agreed && order === 'end')
      ended()
    if (!agreed && link.way() !== 'wifi' && link.state.status > 0 && visit.state.reception === before)
      explain({ type: failed, onPositive: () => carryOut(order), onNegative: report })
  }

  /** Somebody else may have started a reception meanwhile: that one is taken over. */
  async function start(): Promise<void> {
    if (link.state.status === 2 || await visit.read() === 2)
      await carryOut('start')
  }

  async function end(): Promise<void> {
    if (visit.state.mayEnd)
      await carryOut('end')
  }

  /** The server could not start (5) or end (6) a reception: it hears that the user knows, and is asked again. */
  function explainFailure(state: 5 | 6): void {
    const [type, order, before] = state === 5 ? ['consultant-recording-failed', 'start', 1] as const : ['consultant-end-recording-failed', 'end', 2] as const
    explain({
      type,
      showRemind: false,
      onPositive: async () => {
        if (!succeeded(await here(fetchAudioFailApi({ virtuallyId: visit.state.runningId, type: state - 4 }))))
          return
        visit.state.reception = before
        await carryOut(order)
      },
    })
  }

  return { start, end, explainFailure }
}
