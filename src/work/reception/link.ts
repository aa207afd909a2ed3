import { succeeded } from '@/api/endpoint'
import { managerWifiStatus } from '@/api/visitManager'
import { closeBLE, connectStatus, deviceInit, getBluetoothAdapterState, getDevicePower, getWifiStatus, hold, isDone, isHeld, setBleEntity, whenFree } from '@/pl-base/badge'
import { setLastConnectWifiTime } from '@/pl-base/utils/badgeStorage'
import { card, way } from './card'

/** Grows each time a page takes over the badge, or the app disconnects it: `stay` compares it. */
let turn = 0
/** Whether a page shows the badge now. */
let isShown = false
/** Orders under way, or waiting for the badge. */
let orders = 0
/** The last search could not take place: the server did not answer, or the phone's Bluetooth was off. */
let isUnsought = false

export const isOrdered = () => orders > 0

/** Call it before a request. The function that it gives tells whether the connection is still the same when the answer comes: if not, the answer no longer counts. */
export function stay(): () => boolean {
  const own = turn
  return () => own === turn
}

function letGo(): void {
  turn++
  Object.assign(card, { reach: 'sought', wifiConnect: 0 })
  closeBLE()
}

/** Call when a page that shows the badge appears. It waits for running orders to end; answers that an earlier page asked for are then ignored. */
export async function appear(): Promise<() => boolean> {
  isShown = true
  await whenFree()
  turn++
  return isShown ? stay() : () => false
}

/** Disconnects the badge when its page hides. If an order still runs, `undisturbed` does so after the order. */
export function disappear(): void {
  isShown = false
  if (!isHeld())
    letGo()
}

/** Runs an order, during which no page can disconnect the badge. Afterwards the badge is disconnected, unless a page shows it. */
export async function undisturbed(run: () => Promise<unknown>): Promise<void> {
  orders++
  try {
    await hold(run)
  }
  finally {
    orders--
  }
  if (!isShown && !isHeld())
    letGo()
}

export async function mayUseBluetooth(): Promise<boolean> {
  const { available } = await getBluetoothAdapterState()
  isUnsought = !available
  if (isUnsought && card.reach === 'bluetooth')
    card.reach = 'away'
  return available
}

export async function connectBlue(): Promise<void> {
  const stays = stay()
  const { sn, provider } = card.badge
  const connected = await mayUseBluetooth() && isDone(await setBleEntity(provider)) && isDone(await deviceInit(sn!))
  if (!stays())
    return
  card.reach = connected ? 'bluetooth' : 'away'
  if (!connected)
    return
  const wifi = await getWifiStatus()
  const power = await getDevicePower()
  if (!stays())
    return
  card.wifiConnect = isDone(wifi) && wifi.data.connect ? 1 : 0
  if (isDone(power))
    card.battery = power.data
}

/** What the server knows of the badge. False: it does not see it; undefined: it did not answer. */
async function readWifi(): Promise<boolean | undefined> {
  const stays = stay()
  const { data, ...reply } = await managerWifiStatus()
  if (!stays() || !succeeded(reply))
    return
  card.battery = data?.electricity || card.battery
  return data?.onlineStatus === 1
}

const usesBluetooth = () => ['ble', 'wifiBle'].includes(way())

/** A Bluetooth search takes time and power. After one has failed, the app searches again by itself only during a reception, or if that search could not take place. */
const isWorthASearch = () => card.reach !== 'away' || card.reception.phase !== 'idle' || isUnsought

/** Connects through the server while the badge is on Wi-Fi, else over this phone's Bluetooth. `quiet`: a regular check, for which no user waits. */
export async function connect(quiet = false): Promise<void> {
  const stays = stay()
  const isOnline = way() !== 'ble' && await readWifi()
  if (!stays())
    return
  if (isOnline) {
    card.reach = 'wifi'
    setLastConnectWifiTime(Date.now())
    if (usesBluetooth() && !isHeld())
      closeBLE()
  }
  else if (isOnline === undefined) {
    if (card.reach === 'sought') {
      card.reach = 'away'
      isUnsought = true
    }
  }
  else if (!usesBluetooth()) {
    card.reach = 'away'
  }
  else if (card.reach !== 'bluetooth' || !isDone(await connectStatus(card.badge.sn))) {
    if (card.reach === 'bluetooth')
      card.reach = 'sought'
    if (!quiet || isWorthASearch())
      await connectBlue()
  }
}
