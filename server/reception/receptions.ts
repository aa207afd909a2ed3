import type { Me } from '../account/sessions'
import type { ServiceStatus } from '@/api/visitManager'
import { badgeKind } from '@/utils/badgeKind'
import { DAY } from '@/utils/date'
import { lengthOf, visitOf, visitOfRecording, visits } from '../visits/visits'
import { badgeWornBy } from './badges'

export type ConsultantKey = Pick<Me, 'userId' | 'estateId'>

/** The time that a consultant spends with a customer, and the recording and the visit that belong to it. */
export interface Reception extends ConsultantKey {
  id: string
  status: ServiceStatus
  startTime: number
  endTime?: number
  /** The front desk has started or ended the reception. */
  byDesk?: boolean
  /** The badge missed a command to start or end its recording, and the command has been sent again. */
  isRepeated?: boolean
  /** The recording of the badge, once it has arrived. */
  recordingId?: string
  /** The visit of a reception that took place before the back end started. */
  visitId?: string
  /** The visit order to which the recording will be bound. */
  orderId?: string
}

/** How long a badge takes to begin or end a recording that the server asks for. */
const BADGE_DELAY_MS = 2500
/** A badge with less battery than this, in percent, misses the first command. */
const LOW_BATTERY_PERCENT = 20

let lastId = 51000
export const nextId = () => String(++lastId)

const recentVisits = visits.filter(({ startTime }) => startTime > Date.now() - 30 * DAY)
/** The newest first. In the demo, each visit of the last 30 days had a reception, and the front desk handled every third of them. */
export const receptions = recentVisits.map(({ id: visitId, userId, estateId, startTime, endTime }, at): Reception =>
  ({ id: nextId(), userId, estateId, status: 2, startTime, endTime, byDesk: at % 3 === 0, visitId }))

export const hasEnded = ({ status }: Reception) => status === 2
export function isSameConsultant({ userId, estateId }: ConsultantKey) {
  return (fact: ConsultantKey) => fact.userId === userId && fact.estateId === estateId
}

export const receptionOf = (id: string) => receptions.find(reception => reception.id === id)
/** Includes a reception that failed to start, because the app must show this to the consultant. */
export function currentReceptionOf(consultant: ConsultantKey): Reception | undefined {
  return receptions.find(reception => isSameConsultant(consultant)(reception) && !hasEnded(reception))
}

export function runningReceptionOf(consultant: ConsultantKey): Reception | undefined {
  const current = currentReceptionOf(consultant)
  return current?.status === 5 ? undefined : current
}

/** When the reception's recording is bound to a visit, also by hand, the reception belongs to that visit, too. */
export const visitOfReception = ({ visitId = '', recordingId = '' }: Reception) => visitOf(visitId) ?? visitOfRecording(recordingId)

/** If the reception belongs to a visit, the visit's recordings count, because users bind and unbind them there by hand. */
export function recordingIdsOf(reception: Reception): string[] {
  return visitOfReception(reception)?.recordingIds ?? (reception.recordingId ? [reception.recordingId] : [])
}

export function pastReceptionsOf(consultant: ConsultantKey): Reception[] {
  return receptions.filter(reception => isSameConsultant(consultant)(reception) && hasEnded(reception))
}

/** Times are sent as text without milliseconds. */
const toSecond = (time: number) => Math.floor(time / 1000) * 1000

/** A reception that failed to start is replaced. */
export function beginReception(consultant: ConsultantKey, startTime = Date.now()): Reception {
  const failed = currentReceptionOf(consultant)
  if (failed)
    receptions.splice(receptions.indexOf(failed), 1)
  const { userId, estateId } = consultant
  const reception: Reception = { id: nextId(), userId, estateId, status: 1, startTime: toSecond(startTime) }
  receptions.unshift(reception)
  return reception
}

export function markEnded(reception: Reception, endTime = Date.now()): void {
  Object.assign(reception, { status: 2, endTime: Math.max(toSecond(endTime), reception.startTime) })
}

export function changeEnd(reception: Reception, endTime: number): void {
  const cut = reception.endTime! - endTime
  reception.endTime = endTime
  const visit = visitOfReception(reception)
  // The visit may have begun at another time than the reception, and may have other recordings, too. So its end follows from its corrected length.
  if (visit)
    visit.endTime = visit.startTime + Math.max(endTime - reception.startTime, lengthOf(visit) - cut)
}

/**
 * Tells the badge to start or end its recording, and returns whether it did.
 * Returns true for badges that the server can't control. `isRetry`: the badge has missed this command once.
 */
export async function sendBadgeCommand(reception: Reception, command: 'start' | 'end', isRetry = false): Promise<boolean> {
  const badge = badgeWornBy(reception)
  const { isSelfDeveloped, isDuDu } = badgeKind(badge ?? {})
  if (!badge || !(isSelfDeveloped || isDuDu))
    return true
  reception.status = command === 'start' ? 3 : 4
  await new Promise(resolve => setTimeout(resolve, BADGE_DELAY_MS))
  // Meanwhile, the consultant has ended the reception.
  if (hasEnded(reception))
    return true
  const hasSucceeded = badge.onlineStatus === 1 && (isRetry || badge.electricity >= LOW_BATTERY_PERCENT)
  reception.status = hasSucceeded ? 1 : command === 'start' ? 5 : 6
  return hasSucceeded
}
