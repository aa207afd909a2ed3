import type { Reception, Whose } from './receptions'
import type { WaitingRecording } from '@/api/visitManager'
import { fromDate } from '@/utils/date'
import { addRecording, modelIdsIn } from '../models/models'
import { recording, stretchOf } from '../recordings/recordings'
import { analyse } from '../visits/visits'
import { badgeWornBy } from './badges'
import { begin, finish, hasEnded, isOf, nextId, visitOfReception } from './receptions'
import { orderOf, writeOrder } from './visitOrders'

/** The recording of a reception, until a visit order claims it. */
interface Waiting extends WaitingRecording {
  reception: Reception
  /** Who brings it: the badge manager, or the relay of the badge's maker. */
  source: 'manager' | 'relay'
}

const HOUR = 3600000
/** How long a badge sends a recording, and when the reception desk has written the visit order. */
const TRANSFER = 60000
const ORDER_WRITTEN = 180000
/** No badge records longer, whenever the desk says that the reception began. */
const LONGEST = 24 * HOUR

let waiting: Waiting[] = []

export function waitingOf(whose: Whose, source: Waiting['source']): Waiting[] {
  return waiting.filter(entry => entry.source === source && isOf(whose)(entry.reception) && !visitOfReception(entry.reception))
}
export const ignore = (which: (entry: Waiting) => boolean) => void (waiting = waiting.filter(entry => !which(entry)))

function wait(reception: Reception, source: Waiting['source'] = 'manager'): Waiting {
  const badge = badgeWornBy(reception)
  // The server does not see the partner's badges; they find their way by themselves.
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

/** From now on its recording comes from the badge, and the visit order from the desk. Who ends it once more changes nothing. */
export function endReception(reception: Reception, endTime?: number): void {
  if (hasEnded(reception))
    return
  finish(reception, endTime)
  const entry = wait(reception)
  if (entry.syncAudio !== 2)
    return
  setTimeout(arrive, TRANSFER, entry).unref()
  setTimeout(claim, orderOf(reception) ? TRANSFER : ORDER_WRITTEN, entry).unref()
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
}

/** Where nobody has written a visit order by now, the desk does. */
function claim(entry: Waiting): void {
  const { id, reception, source } = entry
  const visit = waitingOf(reception, source).includes(entry) ? orderOf(reception) ?? writeOrder(reception) : undefined
  if (!visit)
    return
  visit.recordingIds = [id]
  analyse(visit, modelIdsIn(visit.estateId))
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
