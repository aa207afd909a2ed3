import { succeeded } from '@/api/endpoint'
import { managerWifiStatus } from '@/api/visitManager'
import { getNetworkType } from '@/kit/network'
import {
  closeBLE,
  connectStatus,
  deviceInit,
  getBluetoothAdapterState,
  getDevicePower,
  getWifiStatus,
  isBadgeLocked,
  isDone,
  setBleEntity,
  whenBadgeUnlocked,
  withBadgeLock,
} from '@/pl-base/badge'
import { setLastConnectWifiTime } from '@/pl-base/utils/badgeStorage'
import { badgeState, getControlMode } from './badgeState'

/** Increases each time a page takes over the badge or the app disconnects it, so that `rememberConnection` can detect the change. */
let connectionId = 0
/** Whether a page shows the badge now. */
let isShown = false
export const isBadgeShown = () => isShown
/** The number of commands that are running, or waiting for the badge. */
let pendingCommandCount = 0
/** The last search could not take place: the phone had no network, or its Bluetooth was off. */
let hasSkippedSearch = false

export const hasPendingCommand = () => pendingCommandCount > 0

/** Call it before a request, and call the returned function when the answer arrives. If that returns false, the connection has changed, and the answer no longer counts. */
export function rememberConnection(): () => boolean {
  const id = connectionId
  return () => id === connectionId
}

function disconnect(): void {
  connectionId++
  Object.assign(badgeState, { connection: 'sought', wifiConnect: 0 })
  closeBLE()
}

/** Call when a page that shows the badge appears. It waits for running commands to end. After that, answers to requests of an earlier page are ignored. */
export async function claimBadge(): Promise<() => boolean> {
  isShown = true
  await whenBadgeUnlocked()
  connectionId++
  return isShown ? rememberConnection() : () => false
}

/** Disconnects the badge when its page hides. If a command still runs, `runAndRelease` does so after the command. */
export function releaseBadge(): void {
  isShown = false
  if (!isBadgeLocked())
    disconnect()
}

/** Runs a command, during which no page can disconnect the badge. Afterwards the badge is disconnected, unless a page shows it. */
export async function runAndRelease(run: () => Promise<unknown>): Promise<void> {
  pendingCommandCount++
  try {
    await withBadgeLock(run)
  }
  finally {
    pendingCommandCount--
  }
  if (!isShown && !isBadgeLocked())
    disconnect()
}

export async function checkBluetooth(): Promise<boolean> {
  const { available } = await getBluetoothAdapterState()
  hasSkippedSearch = !available
  if (hasSkippedSearch && badgeState.connection === 'bluetooth')
    badgeState.connection = 'away'
  return available
}

export async function connectBluetooth(): Promise<void> {
  const isSameConnection = rememberConnection()
  const { sn, provider } = badgeState.badge
  const connected = await checkBluetooth() && isDone(await setBleEntity(provider)) && isDone(await deviceInit(sn!))
  if (!isSameConnection())
    return
  badgeState.connection = connected ? 'bluetooth' : 'away'
  if (!connected)
    return
  const wifi = await getWifiStatus()
  const power = await getDevicePower()
  if (!isSameConnection())
    return
  badgeState.wifiConnect = isDone(wifi) && wifi.data.connect ? 1 : 0
  if (isDone(power))
    badgeState.battery = power.data
}

/** Whether the badge is connected to the server. Undefined if the server did not answer, or if the connection has changed meanwhile. */
async function fetchOnlineStatus(): Promise<boolean | undefined> {
  const isSameConnection = rememberConnection()
  const { data, ...reply } = await managerWifiStatus()
  if (!isSameConnection() || !succeeded(reply))
    return
  badgeState.battery = data?.electricity || badgeState.battery
  return data?.onlineStatus === 1
}

const usesBluetooth = () => ['ble', 'wifiBle'].includes(getControlMode())

/** A Bluetooth search takes time and power. After a failed search, the app searches again by itself only during a reception, or if that search could not take place. */
const shouldSearch = () => badgeState.connection !== 'away' || badgeState.reception.phase !== 'idle' || hasSkippedSearch

/** Connects through the server while the badge is on Wi-Fi, else over this phone's Bluetooth. `quiet`: a regular check, for which no user waits. */
export async function connect(quiet = false): Promise<void> {
  const isSameConnection = rememberConnection()
  const isOnline = getControlMode() !== 'ble' && await fetchOnlineStatus()
  if (!isSameConnection())
    return
  if (isOnline) {
    badgeState.connection = 'wifi'
    setLastConnectWifiTime(Date.now())
    if (usesBluetooth() && !isBadgeLocked())
      closeBLE()
  }
  else if (isOnline === undefined) {
    // If only the server did not answer, the badge may well be online: the next check asks again.
    const isOffline = await getNetworkType().catch(() => 'unknown') === 'none'
    if (isOffline && isSameConnection() && badgeState.connection === 'sought') {
      badgeState.connection = 'away'
      hasSkippedSearch = true
    }
  }
  else if (!usesBluetooth()) {
    badgeState.connection = 'away'
  }
  else if (badgeState.connection !== 'bluetooth' || !isDone(await connectStatus(badgeState.badge.sn))) {
    if (badgeState.connection === 'bluetooth')
      badgeState.connection = 'sought'
    if (!quiet || shouldSearch())
      await connectBluetooth()
  }
}
