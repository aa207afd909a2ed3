import type { ConsultantKey, Reception } from './receptions'
import type { WaitingRecording } from '@/api/visitManager'
import { fromDate, HOUR } from '@/utils/date'
import { addRecording } from '../models/models'
import { createRecording, cutRecording } from '../recordings/recordings'
import { bindRecordings } from '../visits/visits'
import { badgeWornBy } from './badges'
import { beginReception, hasEnded, isSameConsultant, markEnded, nextId, visitOfReception } from './receptions'
import { assignOrder, visitOrderOf } from './visitOrders'

/** The recording of a reception. It waits until it is bound to a visit order. */
interface WaitingEntry extends WaitingRecording {
  reception: Reception
  /** The service that delivers the recording: the badge manager, or the relay of the badge's maker. */
  source: 'manager' | 'relay'
}

const TRANSFER_MS = 60000
/** No badge records longer than this, even if the desk enters an earlier start. */
const MAX_RECORDING_MS = 24 * HOUR

let waitingEntries: WaitingEntry[] = []

export function waitingOf(consultant: ConsultantKey, source: WaitingEntry['source']): WaitingEntry[] {
  return waitingEntries.filter(({ source: from, reception }) =>
    from === source && isSameConsultant(consultant)(reception) && !visitOfReception(reception))
}
export function removeWaiting(which: (entry: WaitingEntry) => boolean): void {
  waitingEntries = waitingEntries.filter(entry => !which(entry))
}

function addWaiting(reception: Reception, source: WaitingEntry['source'] = 'manager'): WaitingEntry {
  const badge = badgeWornBy(reception)
  // The server doesn't know whether a partner's badge is online. Its recordings arrive by another way.
  const isComing = badge?.onlineStatus || badge?.provider === 'minglue'
  const entry: WaitingEntry = {
    id: nextId(),
    reception,
    source,
    audioName: `来访录音 ${fromDate(reception.startTime, 'MM-dd hh:mm')}`,
    duration: 0,
    syncAudio: isComing ? 2 : 1,
    mateAudioId: '0',
  }
  waitingEntries.unshift(entry)
  return entry
}

/** Ends a reception. If the consultant wears a badge, its recording arrives later. Ending the reception a second time changes nothing. */
export function endReception(reception: Reception, endTime?: number): void {
  if (hasEnded(reception))
    return
  assignOrder(reception)
  markEnded(reception, endTime)
  if (!badgeWornBy(reception))
    return
  const entry = addWaiting(reception)
  if (entry.syncAudio === 2)
    setTimeout(receiveRecording, TRANSFER_MS, entry).unref()
}

/** Called when a badge is online again: it sends the recordings that it has stored. */
export function sendStoredRecordings(consultant: ConsultantKey): void {
  for (const entry of waitingEntries.filter(({ syncAudio, reception }) => syncAudio === 1 && isSameConsultant(consultant)(reception))) {
    entry.syncAudio = 2
    setTimeout(receiveRecording, TRANSFER_MS, entry).unref()
  }
}

/** Called when a recording has arrived from the badge. From now on, users can play it. */
function receiveRecording(entry: WaitingEntry): void {
  const { id, audioName, reception } = entry
  const { userId, estateId, startTime, endTime = startTime } = reception
  const length = Math.min(Math.max(1000, endTime - startTime), MAX_RECORDING_MS)
  const arrived = createRecording(id, audioName, userId, startTime, { estateId, ...cutRecording(0, length) })
  addRecording(arrived)
  reception.recordingId = id
  Object.assign(entry, { duration: arrived.duration, syncAudio: 0, mateAudioId: id })
  bindToVisitOrder(reception)
}

/** Binds the recording to the visit order as soon as both exist. From then on, the recording shows to which visit the reception belongs. */
export function bindToVisitOrder(reception: Reception): void {
  const { recordingId } = reception
  const visit = visitOrderOf(reception)
  if (!visit || !recordingId || !waitingEntries.some(entry => entry.reception === reception))
    return
  delete reception.orderId
  bindRecordings(visit, [recordingId])
}

/** The consultants with waiting demo recordings. For each, one recording has arrived, and one is on its way. */
const demoReceptions: [userId: string, estateId: string, source: WaitingEntry['source']][] = [['101', '501', 'manager'], ['102', '501', 'relay'], ['111', '504', 'relay']]
for (const [userId, estateId, source] of demoReceptions) {
  const [arrived, coming] = [2.4, 1.5].map((hoursAgo) => {
    const earlier = beginReception({ userId, estateId }, Date.now() - hoursAgo * HOUR)
    markEnded(earlier, earlier.startTime + HOUR / 2)
    return addWaiting(earlier, source)
  })
  receiveRecording(arrived!)
  setTimeout(receiveRecording, TRANSFER_MS, coming!).unref()
}
