import type { Reception, Whose } from './receptions'
import type { WaitingRecording } from '@/api/visitManager'
import { fromDate, HOUR } from '@/utils/date'
import { addRecording } from '../models/models'
import { recording, stretchOf } from '../recordings/recordings'
import { bindRecordings } from '../visits/visits'
import { badgeWornBy } from './badges'
import { begin, finish, hasEnded, isOf, nextId, visitOfReception } from './receptions'
import { keepOrder, visitOrderOf } from './visitOrders'

/** The recording of a reception, until a visit order claims it. */
interface Waiting extends WaitingRecording {
  reception: Reception
  /** Who brings it: the badge manager, or the relay of the badge's maker. */
  source: 'manager' | 'relay'
}

/** How long a badge sends a recording. */
const TRANSFER = 60000
/** No badge records longer than this, even if the desk enters an earlier start. */
const LONGEST = 24 * HOUR

let waiting: Waiting[] = []

export function waitingOf(whose: Whose, source: Waiting['source']): Waiting[] {
  return waiting.filter(entry => entry.source === source && isOf(whose)(entry.reception) && !visitOfReception(entry.reception))
}
export const ignore = (which: (entry: Waiting) => boolean) => void (waiting = waiting.filter(entry => !which(entry)))

function wait(reception: Reception, source: Waiting['source'] = 'manager'): Waiting {
  const badge = badgeWornBy(reception)
  // The server doesn't know whether a partner's badge is online. Its recordings arrive by another way.
  const isComing = badge?.onlineStatus || badge?.provider === 'minglue'
  const entry: Waiting = {
    id: nextId(),
    reception,
    source,
    audioName: `来访录音 ${fromDate(reception.startTime, 'MM-dd hh:mm')}`,
    duration: 0,
    syncAudio: isComing ? 2 : 1,
    mateAudioId: '0',
  }
  waiting.unshift(entry)
  return entry
}

/** Ends a reception. Then its recording comes from the badge; a consultant without a badge has none. Ending it a second time changes nothing. */
export function endReception(reception: Reception, endTime?: number): void {
  if (hasEnded(reception))
    return
  keepOrder(reception)
  finish(reception, endTime)
  if (!badgeWornBy(reception))
    return
  const entry = wait(reception)
  if (entry.syncAudio === 2)
    setTimeout(arrive, TRANSFER, entry).unref()
}

/** A badge that is back on a network sends what it has kept. */
export function sendKept(whose: Whose): void {
  for (const entry of waiting.filter(({ syncAudio, reception }) => syncAudio === 1 && isOf(whose)(reception))) {
    entry.syncAudio = 2
    setTimeout(arrive, TRANSFER, entry).unref()
  }
}

/** The recording has left the badge and can be listened to. */
function arrive(entry: Waiting): void {
  const { id, audioName, reception } = entry
  const { userId, estateId, startTime, endTime = startTime } = reception
  const length = Math.min(Math.max(1000, endTime - startTime), LONGEST)
  const arrived = recording(id, audioName, userId, startTime, { estateId, ...stretchOf(0, length) })
  addRecording(arrived)
  reception.recordingId = id
  Object.assign(entry, { duration: arrived.duration, syncAudio: 0, mateAudioId: id })
  claim(reception)
}

/** Binds the recording to the visit order as soon as both exist. From then on, the recording shows to which visit the reception belongs. */
export function claim(reception: Reception): void {
  const { recordingId } = reception
  const visit = visitOrderOf(reception)
  if (!visit || !recordingId || !waiting.some(entry => entry.reception === reception))
    return
  delete reception.orderId
  bindRecordings(visit, [recordingId])
}

/** What earlier receptions have left: one recording has arrived, one is on its way. */
const left: [userId: string, estateId: string, source: Waiting['source']][] = [['101', '501', 'manager'], ['102', '501', 'relay'], ['111', '504', 'relay']]
for (const [userId, estateId, source] of left) {
  const [arrived, coming] = [2.4, 1.5].map((hoursAgo) => {
    const earlier = begin({ userId, estateId }, Date.now() - hoursAgo * HOUR)
    finish(earlier, earlier.startTime + HOUR / 2)
    return wait(earlier, source)
  })
  arrive(arrived!)
  setTimeout(arrive, TRANSFER, coming!).unref()
}
