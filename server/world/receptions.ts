import type { Me } from './sessions'
import type { ServiceStatus, WaitingRecording } from '@/api/visitManager'
import { fromDate } from '@/utils/date'
import { badges } from './badges'
import { customers } from './customers'
import { addRecording } from './models'
import { recording } from './recordings'
import { modelIdsIn, visits } from './visits'

interface Reception {
  id: string
  userId: string
  estateId: string
  status: ServiceStatus
  startTime: number
}

/** The recording of a reception, until a visit order claims it. */
interface Waiting extends WaitingRecording {
  userId: string
  estateId: string
  /** Who brings it: the badge manager, or the relay of the badge's maker. */
  source: 'manager' | 'relay'
}

type Whose = Pick<Me, 'userId' | 'estateId'>

const HOUR = 3600000
/** How long a badge sends a recording, and when the reception desk has written the visit order. */
const TRANSFER = 20000
const ORDER_WRITTEN = 180000

export const receptions: Reception[] = []
let waiting: Waiting[] = []
let lastId = 51000

const isOf = ({ userId, estateId }: Whose) => (fact: Whose) => fact.userId === userId && fact.estateId === estateId

export const runningOf = (whose: Whose) => receptions.find(reception => isOf(whose)(reception) && reception.status !== 2)
export const receptionOf = (id: string) => receptions.find(reception => reception.id === id)

export function startReception({ userId, estateId }: Whose, startTime = Date.now()): void {
  receptions.unshift({ id: String(++lastId), userId, estateId, status: 1, startTime })
}

export function endReception(reception: Reception): void {
  reception.status = 2
  const entry = wait(reception, reception.startTime)
  if (entry.syncAudio !== 2)
    return
  setTimeout(arrive, TRANSFER, entry, reception.startTime).unref()
  setTimeout(claim, ORDER_WRITTEN, entry, reception.startTime).unref()
}

function wait({ userId, estateId }: Whose, startTime: number, source: Waiting['source'] = 'manager'): Waiting {
  const badge = badges.find(isOf({ userId, estateId }))
  // The server does not see the partner's badges; they find their way by themselves.
  const isComing = badge?.onlineStatus || badge?.provider === 'minglue'
  const entry: Waiting = { id: String(++lastId), userId, estateId, source, audioName: `来访录音 ${fromDate(startTime, 'MM-dd hh:mm')}`, duration: 0, syncAudio: isComing ? 2 : 1, mateAudioId: '0' }
  waiting.unshift(entry)
  return entry
}

/** The recording has left the badge and can be listened to. */
function arrive(entry: Waiting, startTime: number): void {
  const arrived = recording(entry.id, entry.audioName, entry.userId, startTime, { estateId: entry.estateId })
  addRecording(arrived)
  Object.assign(entry, { duration: arrived.duration, syncAudio: 0, mateAudioId: arrived.id })
}

/** The visit order has come: of the customer who was away the longest. */
function claim(entry: Waiting, startTime: number): void {
  if (!waiting.includes(entry))
    return
  const own = customers.filter(({ consultantId, estateId }) => consultantId === entry.userId && estateId === entry.estateId)
  const visitsOf = (customerId: string) => visits.filter(visit => visit.customerId === customerId)
  const lastVisit = (customerId: string) => visitsOf(customerId)[0]?.startTime ?? 0
  const [customer] = own.sort((a, b) => lastVisit(a.id) - lastVisit(b.id))
  if (!customer)
    return
  ignore(({ id }) => id === entry.id)
  visits.unshift({
    id: String(++lastId),
    customerId: customer.id,
    estateId: entry.estateId,
    userId: entry.userId,
    assistantIds: [],
    order: visitsOf(customer.id).length + 1,
    startTime,
    endTime: startTime + entry.duration,
    recordingIds: [entry.id],
    modelIds: modelIdsIn(entry.estateId),
  })
}

export const waitingOf = (whose: Whose, source: Waiting['source']) => waiting.filter(entry => entry.source === source && isOf(whose)(entry))
export const ignore = (which: (entry: Waiting) => boolean) => void (waiting = waiting.filter(entry => !which(entry)))

/** What earlier receptions have left: one recording has arrived, one is on its way. */
const EARLIER = [2.4 * HOUR, 1.5 * HOUR]
const left: [userId: string, estateId: string, source: Waiting['source']][] = [['101', '501', 'manager'], ['102', '501', 'relay'], ['111', '504', 'relay']]
for (const [userId, estateId, source] of left) {
  const [arrived, coming] = EARLIER.map(ago => Date.now() - ago)
  arrive(wait({ userId, estateId }, arrived!, source), arrived!)
  wait({ userId, estateId }, coming!, source)
}
