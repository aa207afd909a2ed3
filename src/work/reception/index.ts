import { succeeded } from '@/api/endpoint'
import { deviceProvide, msgNoConnote } from '@/api/visitManager'
import { onNetworkChange } from '@/kit/network'
import { getAutoRecordStatus, getBluetoothAdapterState, isBadgeLocked, isDone, listeningDis, whenBadgeUnlocked } from '@/pl-base/badge'
import { hasBadgeRight } from '@/pl-base/session/badgeRights'
import { hasConsultant } from '@/pl-base/session/roles'
import { claimBadge, connect, hasPendingCommand, releaseBadge, rememberConnection, runAndRelease } from './badgeConnection'
import { badgeState, getControlMode, isBadgeConnected, resetBadgeState, showNotice } from './badgeState'
import { getBadgeOwner, readReception, reconnect, syncBadge } from './commands'

// How the app carries out a command to start or end a reception. After the tap, `handleCommand` makes sure that no page
// disconnects the badge. `executeCommand` sends the command to the server, to the badge, or to both in turn, depending on
// `badgeState.connection`. Then the app asks the server whether a reception runs, and `syncBadge` makes the badge do the same.
// If the command had no effect, a notice says why, and closes when the problem is solved. While a page shows the badge,
// the app asks the server and calls `syncBadge` again every few seconds, in case a command or an answer was lost.

export { badgeState, getControlMode, isBadgeConnected, isOnline, showNotice, syncAudio } from './badgeState'
export { end, explainFailure, start } from './commands'
export { useVisitDuration } from './useVisitDuration'

/** Time between two checks of the badge, in ms. `QUICK_CHECK_MS` applies while the server still starts or ends a reception, or if it did not answer which badge the user wears. */
const CHECK_MS = 10000
const QUICK_CHECK_MS = 5000
const isServerAtWork = () => badgeState.reception.phase === 'receiving' && !badgeState.reception.mayEnd

let stateOwner = ''
let timer: ReturnType<typeof setTimeout>

/** Forgets the badge when the user or the project has changed. Call it before a page shows the badge. */
export function resetStaleBadge(): void {
  if (hasPendingCommand() || stateOwner === getBadgeOwner())
    return
  stateOwner = getBadgeOwner()
  resetBadgeState()
}

/** Call when a page that shows the badge appears, and `unwatchBadge` when it hides. */
export async function watchBadge(): Promise<void> {
  clearTimeout(timer)
  const isSameConnection = await claimBadge()
  if (!isSameConnection())
    return
  resetStaleBadge()
  await loadBadge(isSameConnection)
}

/** Finds out which badge the user wears, and whether the app can start and end its recordings. */
async function loadBadge(isSameConnection: () => boolean): Promise<void> {
  const reply = await deviceProvide()
  if (!isSameConnection())
    return
  badgeState.error = succeeded(reply) ? undefined : reply
  if (!badgeState.error)
    badgeState.badge = reply.data ?? {}
  const { sn, provider } = badgeState.badge
  if (badgeState.error && !sn)
    return void (timer = setTimeout(loadBadge, QUICK_CHECK_MS, isSameConnection))
  if (!sn || !getControlMode() || !hasConsultant() || !hasBadgeRight('app:av:visit:start')) {
    Object.assign(badgeState, { isControllable: false, isControlKnown: true })
    return sn ? checkBadge(isSameConnection, provider === 'rcrai') : undefined
  }

  await readReception(isSameConnection)
  const { available, refused } = getControlMode() === 'wifi' ? { available: true, refused: false } : await getBluetoothAdapterState()
  if (!isSameConnection())
    return
  Object.assign(badgeState, { bluetoothOff: !available, bluetoothRefused: refused, isControllable: true, isControlKnown: true })
  await connect()
  const automatic = getControlMode() === 'ble' && isSameConnection() ? await getAutoRecordStatus() : undefined
  if (!isSameConnection())
    return
  if (automatic && isDone(automatic) && automatic.data === 0)
    badgeState.isControllable = false
  await refreshReception(isSameConnection)
}

export function unwatchBadge(): void {
  clearTimeout(timer)
  if (badgeState.notice?.type === 'connecting')
    badgeState.notice = undefined
  releaseBadge()
}

async function checkBadge(isSameConnection: () => boolean, keepChecking = true): Promise<void> {
  if (!isBadgeLocked())
    await connect(true)
  if (keepChecking && isSameConnection())
    await refreshReception(isSameConnection)
}

/** Reads the reception again: the front desk, another phone or the badge itself may have started or ended it. */
async function refreshReception(isSameConnection: () => boolean): Promise<void> {
  const isFree = () => isSameConnection() && !isBadgeLocked()
  if (badgeState.isControllable && isFree() && await readReception(isFree))
    await runAndRelease(syncBadge)
  if (!isSameConnection())
    return
  clearTimeout(timer)
  timer = setTimeout(checkBadgeWhenDue, QUICK_CHECK_MS, isSameConnection)
}

/** Runs half-way to the next check, and checks at once if the server has begun to start or end a reception. */
function checkBadgeWhenDue(isSameConnection: () => boolean): void {
  if (isServerAtWork())
    checkBadge(isSameConnection)
  else
    timer = setTimeout(checkBadge, CHECK_MS - QUICK_CHECK_MS, isSameConnection)
}

/** The Bluetooth connection was lost, because the badge was restarted or carried away: the app searches for it at once. */
listeningDis(async (name) => {
  if (name !== badgeState.badge.sn || badgeState.connection !== 'bluetooth')
    return
  const isSameConnection = rememberConnection()
  badgeState.connection = 'sought'
  await whenBadgeUnlocked()
  if (isSameConnection() && badgeState.connection === 'sought')
    checkBadge(isSameConnection)
})

/** The phone has a network again: the app asks the server at once whether a badge that was out of reach is online. */
onNetworkChange(({ connected }) => {
  if (!connected || badgeState.connection !== 'away' || isBadgeLocked())
    return
  clearTimeout(timer)
  checkBadge(rememberConnection())
})

/** For the button "重新连接": a notice first asks the user to restart the badge by hand. */
export function promptBadgeRestart(): void {
  const isStillValid = () => !isBadgeConnected()
  showNotice(getControlMode() === 'wifi'
    ? { type: 'dudu-not-connected', onPositive: msgNoConnote, isStillValid }
    : { type: getControlMode() === 'ble' ? 'restart-device-ble' : 'restart-device', stays: true, onNegative: reconnect, isStillValid })
}
