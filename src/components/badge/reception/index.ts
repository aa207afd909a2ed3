import { succeeded } from '@/api/endpoint'
import { deviceProvide, msgNoConnote } from '@/api/visitManager'
import { getAutoRecordStatus, getBluetoothAdapterState, isDone, isHeld, listeningDis } from '@/pl-base/badge'
import { hasBadgeRight } from '@/pl-base/session/badgeRights'
import { hasConsultant } from '@/pl-base/session/roles'
import { card, forget, way } from './card'
import { appear, connect, disappear, stay, undisturbed } from './link'
import { readReception, reconnect, settle, wearer } from './orders'

export { card, explain, syncAudio, way } from './card'
export { end, explainFailure, start } from './orders'
export { useVisitDuration } from './useVisitDuration'

/** Between two looks at the badge and its reception, in ms; while the server starts or ends one it is asked sooner. */
const PASS = 10000
const SOON = 5000

let whose = ''
let timer: ReturnType<typeof setTimeout>

/** Another user, or another project: another badge. Call before anything of it is shown. */
export function renew(): void {
  if (isHeld() || whose === wearer())
    return
  whose = wearer()
  forget()
}

/** Call when a page that shows the badge appears, and `leave` when it hides. An order that still runs is awaited. */
export async function setUp(): Promise<void> {
  const appeared = await appear()
  if (!appeared())
    return
  renew()
  const reply = await deviceProvide()
  if (!appeared())
    return
  if (succeeded(reply))
    card.badge = reply.data ?? {}
  const { sn, provider, recordUploadPattern } = card.badge
  card.hasCard = Boolean(sn) && provider !== 'rcrai' && (recordUploadPattern !== 'NOTHING' || provider === 'dudu')
  if (!sn || !way() || !hasConsultant() || !hasBadgeRight('app:av:visit:start')) {
    Object.assign(card, { inControl: false, decided: true })
    return sn ? look(appeared, provider === 'rcrai') : undefined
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

async function look(stays: () => boolean, again = true): Promise<void> {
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
  timer = setTimeout(look, card.reception.phase === 2 && !card.reception.mayEnd ? SOON : PASS, stays)
}

/** Restarted or carried away: while it should record it is sought at once. */
listeningDis((name) => {
  if (name !== card.badge.sn || card.reach !== 2 || isHeld())
    return
  card.reach = -1
  look(stay())
})

/** "重新连接": first the badge has to be restarted by hand. */
export function retry(): void {
  card.notice = way() === 'wifi'
    ? { type: 'dudu-not-connected', onPositive: msgNoConnote }
    : { type: way() === 'ble' ? 'restart-device-ble' : 'restart-device', stays: true, onNegative: reconnect }
}
