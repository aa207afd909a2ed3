import { succeeded } from '@/api/endpoint'
import { managerWifiStatus } from '@/api/visitManager'
import { closeBLE, connectStatus, deviceInit, getBluetoothAdapterState, getDevicePower, getWifiStatus, hold, isDone, isHeld, setBleEntity, whenFree } from '@/pl-base/badge'
import { setLastConnectWifiTime } from '@/pl-base/utils/badgeStorage'
import { card, way } from './card'

/** Grows whenever the badge is let go or taken up. */
let turn = 0
/** Whether a page shows the badge now. */
let isShown = false
/** Orders under way, or waiting for the badge. */
let orders = 0
/** Nobody could look for the badge: the server was silent, or the phone's Bluetooth off. */
let isUnsought = false

export const isOrdered = () => orders > 0

/** Tells later whether all still stands: what was found out before the badge was let go counts no more. */
export function stay(): () => boolean {
  const own = turn
  return () => own === turn
}

function letGo(): void {
  turn++
  Object.assign(card, { reach: 'sought', wifiConnect: 0 })
  closeBLE()
}

/** A page shows the badge. Whatever holds it runs to its end first; what an earlier page began to find out is overtaken. */
export async function appear(): Promise<() => boolean> {
  isShown = true
  await whenFree()
  turn++
  return isShown ? stay() : () => false
}

/** An order under way runs to its end before the badge is let go. */
export function disappear(): void {
  isShown = false
  if (!isHeld())
    letGo()
}

/** No page comes between this and the badge; then the badge is let go, unless a page shows it. */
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

/** A search takes time and power: a badge that is away is sought again only while it should record, or where nobody could look for it before. */
const isWorthASearch = () => card.reach !== 'away' || card.reception.phase !== 'idle' || isUnsought

/** By the server while the badge is on Wi-Fi, else over this phone's Bluetooth. `quiet`: nobody waits for it. */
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
