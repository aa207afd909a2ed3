import { succeeded } from '@/api/endpoint'
import { deviceProvide, msgNoConnote } from '@/api/visitManager'
import { onNetwork } from '@/kit/network'
import { getAutoRecordStatus, getBluetoothAdapterState, isDone, isHeld, listeningDis, whenFree } from '@/pl-base/badge'
import { hasBadgeRight } from '@/pl-base/session/badgeRights'
import { hasConsultant } from '@/pl-base/session/roles'
import { card, explain, forget, isReached, way } from './card'
import { appear, connect, disappear, isOrdered, stay, undisturbed } from './link'
import { matchBadge, readReception, reconnect, wearer } from './orders'

// How the app carries out an order to start or end a reception. After the tap, `give` makes sure that no page
// disconnects the badge. `carryOut` sends the order to the server, to the badge, or to both in turn, depending on
// `card.reach`. Then the app asks the server whether a reception runs, and `matchBadge` makes the badge do the same.
// If the order had no effect, a notice says why, and closes when that is over. While a page shows the badge, the app
// asks the server and calls `matchBadge` again every few seconds: this repairs what was lost on the way.

export { card, explain, isOnline, isReached, syncAudio, way } from './card'
export { end, explainFailure, start } from './orders'
export { useVisitDuration } from './useVisitDuration'

/** Time between two checks of the badge, in ms. `SOON` is for a server that still starts or ends a reception, or did not say which badge it is. */
const PASS = 10000
const SOON = 5000
const isServerAtWork = () => card.reception.phase === 'receiving' && !card.reception.mayEnd

let whose = ''
let timer: ReturnType<typeof setTimeout>

/** Forgets the badge when the user or the project has changed. Call it before a page shows anything of the badge. */
export function renew(): void {
  if (isOrdered() || whose === wearer())
    return
  whose = wearer()
  forget()
}

/** Call when a page that shows the badge appears, and `leave` when it hides. */
export async function setUp(): Promise<void> {
  clearTimeout(timer)
  const appeared = await appear()
  if (!appeared())
    return
  renew()
  await meet(appeared)
}

/** Finds out which badge it is, and what can be done with it here. */
async function meet(appeared: () => boolean): Promise<void> {
  const reply = await deviceProvide()
  if (!appeared())
    return
  card.error = succeeded(reply) ? undefined : reply
  if (!card.error)
    card.badge = reply.data ?? {}
  const { sn, provider } = card.badge
  if (card.error && !sn)
    return void (timer = setTimeout(meet, SOON, appeared))
  if (!sn || !way() || !hasConsultant() || !hasBadgeRight('app:av:visit:start')) {
    Object.assign(card, { inControl: false, decided: true })
    return sn ? pass(appeared, provider === 'rcrai') : undefined
  }

  await readReception(appeared)
  const { available, refused } = way() === 'wifi' ? { available: true, refused: false } : await getBluetoothAdapterState()
  if (!appeared())
    return
  Object.assign(card, { bluetoothOff: !available, bluetoothRefused: refused, inControl: true, decided: true })
  await connect()
  const automatic = way() === 'ble' && appeared() ? await getAutoRecordStatus() : undefined
  if (!appeared())
    return
  if (automatic && isDone(automatic) && automatic.data === 0)
    card.inControl = false
  await follow(appeared)
}

export function leave(): void {
  clearTimeout(timer)
  if (card.notice?.type === 'connecting')
    card.notice = undefined
  disappear()
}

async function pass(stays: () => boolean, again = true): Promise<void> {
  if (!isHeld())
    await connect(true)
  if (again && stays())
    await follow(stays)
}

/** Reads the reception again: the front desk, another phone or the badge itself may have started or ended it. */
async function follow(stays: () => boolean): Promise<void> {
  const isFree = () => stays() && !isHeld()
  if (card.inControl && isFree() && await readReception(isFree))
    await undisturbed(matchBadge)
  if (!stays())
    return
  clearTimeout(timer)
  timer = setTimeout(passWhenDue, SOON, stays)
}

/** Runs half-way to the next check, and checks at once if the server has begun to start or end a reception. */
function passWhenDue(stays: () => boolean): void {
  if (isServerAtWork())
    pass(stays)
  else
    timer = setTimeout(pass, PASS - SOON, stays)
}

/** The Bluetooth connection was lost, because the badge was restarted or carried away: the app searches for it at once. */
listeningDis(async (name) => {
  if (name !== card.badge.sn || card.reach !== 'bluetooth')
    return
  const stays = stay()
  card.reach = 'sought'
  await whenFree()
  if (stays() && card.reach === 'sought')
    pass(stays)
})

/** The phone has a network again: the app asks the server at once whether a badge that was out of reach is online. */
onNetwork(({ connected }) => {
  if (!connected || card.reach !== 'away' || isHeld())
    return
  clearTimeout(timer)
  pass(stay())
})

/** For the button "重新连接": a notice first asks the user to restart the badge by hand. */
export function retry(): void {
  const holds = () => !isReached()
  explain(way() === 'wifi'
    ? { type: 'dudu-not-connected', onPositive: msgNoConnote, holds }
    : { type: way() === 'ble' ? 'restart-device-ble' : 'restart-device', stays: true, onNegative: reconnect, holds })
}
