import { succeeded } from '@/api/endpoint'
import { deviceProvide, msgNoConnote } from '@/api/visitManager'
import { onNetwork } from '@/kit/network'
import { getAutoRecordStatus, getBluetoothAdapterState, isDone, isHeld, listeningDis, whenFree } from '@/pl-base/badge'
import { hasBadgeRight } from '@/pl-base/session/badgeRights'
import { hasConsultant } from '@/pl-base/session/roles'
import { card, explain, forget, isReached, way } from './card'
import { appear, connect, disappear, isOrdered, stay, undisturbed } from './link'
import { readReception, reconnect, settle, wearer } from './orders'

// The life of one order. A tap `give`s it, and from then on no page lets the badge go. `carryOut` tells the server,
// the badge, or one after the other, by `card.reach`. Whatever they answer, the server is then asked what runs, and
// `settle` brings the badge in line with that. Only if the order has come to nothing by then, one sheet says why,
// as long as it holds. What was lost on the way is found at the next pass: while a page shows the badge, the same
// two steps are repeated every few seconds.

export { card, explain, isOnline, isReached, syncAudio, way } from './card'
export { end, explainFailure, start } from './orders'
export { useVisitDuration } from './useVisitDuration'

/** Between two passes, in ms; while the server starts or ends a reception, or nothing is known yet, the next one comes sooner. */
const PASS = 10000
const SOON = 5000
const isServerAtWork = () => card.reception.phase === 'receiving' && !card.reception.mayEnd

let whose = ''
let timer: ReturnType<typeof setTimeout>

/** Another user, or another project: another badge. Call before anything of it is shown. */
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

/** The front desk, another phone or the badge itself may have changed something. */
async function follow(stays: () => boolean): Promise<void> {
  const isFree = () => stays() && !isHeld()
  if (card.inControl && isFree() && await readReception(isFree))
    await undisturbed(settle)
  if (!stays())
    return
  clearTimeout(timer)
  timer = setTimeout(passWhenDue, SOON, stays)
}

/** An order given since the last pass may have set the server to work. */
function passWhenDue(stays: () => boolean): void {
  if (isServerAtWork())
    pass(stays)
  else
    timer = setTimeout(pass, PASS - SOON, stays)
}

/** Restarted or carried away: it is sought at once. */
listeningDis(async (name) => {
  if (name !== card.badge.sn || card.reach !== 'bluetooth')
    return
  const stays = stay()
  card.reach = 'sought'
  await whenFree()
  if (stays() && card.reach === 'sought')
    pass(stays)
})

/** Without a network the server could not say where the badge is: it is asked at once. */
onNetwork(({ connected }) => {
  if (!connected || card.reach !== 'away' || isHeld())
    return
  clearTimeout(timer)
  pass(stay())
})

/** "重新连接": first the badge has to be restarted by hand. */
export function retry(): void {
  const holds = () => !isReached()
  explain(way() === 'wifi'
    ? { type: 'dudu-not-connected', onPositive: msgNoConnote, holds }
    : { type: way() === 'ble' ? 'restart-device-ble' : 'restart-device', stays: true, onNegative: reconnect, holds })
}
