import { succeeded } from '@/api/endpoint'
import { managerWifiStatus } from '@/api/visitManager'
import { closeBLE, connectStatus, deviceInit, getBluetoothAdapterState, getDevicePower, getWifiStatus, hold, isDone, isHeld, setBleEntity, whenFree } from '@/pl-base/badge'
import { setLastConnectWifiTime } from '@/pl-base/utils/badgeStorage'
import { openSetBlue, openSystemSetting } from '@/pl-base/utils/tools'
import { card, way } from './card'

let turn = 0
/** Whether a page shows the badge now. */
let isShown = false

/** Tells later whether all still stands: what was found out before the badge was let go counts no more. */
export function stay(): () => boolean {
  const own = turn
  return () => own === turn
}

function letGo(): void {
  turn++
  Object.assign(card, { reach: -1, wifiConnect: 0 })
  closeBLE()
}

/** Once an order under way has run to its end, what an earlier page began to find out is overtaken. */
export async function appear(): Promise<() => boolean> {
  isShown = true
  await whenFree()
  turn++
  return isShown ? stay() : () => false
}

/** An order under way runs to its end first. */
export function disappear(): void {
  isShown = false
  if (!isHeld())
    letGo()
}

/** No page comes between this and the badge; then the badge is let go, unless a page shows it. */
export async function undisturbed(run: () => Promise<unknown>): Promise<void> {
  await hold(run)
  if (!isShown && !isHeld())
    letGo()
}

/** `quiet`: nobody waits for it. */
export async function mayUseBluetooth(quiet = false): Promise<boolean> {
  const { available, refused } = await getBluetoothAdapterState()
  if (!available && !quiet && !card.bluetoothOff)
    card.notice = refused ? { type: 'not-allowed', onPositive: openSystemSetting } : { type: 'not-started', onPositive: openSetBlue }
  return available
}

export async function connectBlue(quiet = false): Promise<void> {
  const stays = stay()
  const { sn, provider } = card.badge
  const connected = await mayUseBluetooth(quiet) && isDone(await setBleEntity(provider)) && isDone(await deviceInit(sn!))
  if (!stays())
    return
  card.reach = connected ? 2 : 0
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

/** By the server while the badge is on Wi-Fi, else over this phone's Bluetooth. */
export async function connect(quiet = false): Promise<void> {
  const stays = stay()
  const isOnline = way() !== 'ble' && await readWifi()
  if (!stays())
    return
  if (isOnline) {
    card.reach = 1
    setLastConnectWifiTime(Date.now())
    if (usesBluetooth() && !isHeld())
      closeBLE()
  }
  else if (isOnline === undefined) {
    card.reach = Math.max(card.reach, 0)
  }
  else if (!usesBluetooth()) {
    card.reach = 0
  }
  else if (card.reach !== 2 || !isDone(await connectStatus(card.badge.sn))) {
    // A search takes time and power: a badge that is away is sought again only while it should record.
    if (!quiet || card.reach !== 0 || card.reception.phase !== 1)
      await connectBlue(quiet)
  }
}
