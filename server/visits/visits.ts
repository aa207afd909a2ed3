import { MINUTE } from '@/utils/date'
import { modelIdsIn } from '../models/modelOutline'
import { recordingOf } from '../recordings/recordings'
import { nextVisitId, visits } from './visitSeeds'

export { visits }

export interface Visit {
  id: string
  /** The visit's id in the sister app, if that app has written the order. */
  thirdId?: string
  customerId: string
  estateId: string
  /** Who receives the customer, and who helps. */
  userId: string
  assistantIds: string[]
  /** 1 for the first visit. */
  order: number
  startTime: number
  endTime: number
  /** Why the visit does not count as a normal one. */
  special?: { visitLabel: string, specialReason: string, valid: boolean }
  recordingIds: string[]
  /** Only while no recording is bound. 2: the recording is expected, 3: it is on its way. */
  waitSyncState?: 2 | 3
  /** The share of the models' talk points that the consultant tells in this visit, in percent. */
  thoroughness?: number
  /** The models that analyse the visit. */
  modelIds: string[]
  analysisEndsAt?: number
}

/** Adds a visit for which a user has written an order. How long it took is only known from its recordings. */
export function addVisit(facts: Pick<Visit, 'customerId' | 'estateId' | 'userId' | 'assistantIds' | 'order' | 'startTime'>): Visit {
  const added: Visit = { ...facts, id: nextVisitId(), endTime: facts.startTime, recordingIds: [], modelIds: [] }
  visits.push(added)
  visits.sort((a, b) => b.startTime - a.startTime)
  return added
}

const ANALYSIS_MS = 20000

/** Analyses a visit with these models of its company. Without `modelIds`, it uses the same models as before; the first time, all models. */
export function analyse(visit: Visit, modelIds: string[] = []): void {
  const allIds = modelIdsIn(visit.estateId)
  const chosen = allIds.filter(id => modelIds.includes(id))
  if (chosen.length)
    visit.modelIds = chosen
  else if (!visit.modelIds.length)
    visit.modelIds = allIds
  visit.analysisEndsAt = Date.now() + ANALYSIS_MS
}

/** The recordings of a visit are always sorted by their start, not by the order in which the user has chosen them. */
export function bindRecordings(visit: Visit, ids: string[], modelIds?: string[]): void {
  const startOf = (id: string) => recordingOf(id)!.startTime
  visit.recordingIds = [...new Set([...visit.recordingIds, ...ids])].sort((a, b) => startOf(a) - startOf(b))
  analyse(visit, modelIds)
}

export const isRecorded = ({ recordingIds }: Visit) => recordingIds.length > 0

/** Time that several badges have recorded at once counts only once. */
function recordedMs({ recordingIds }: Visit): number {
  let [heard, until] = [0, 0]
  for (const { startTime, duration } of recordingIds.map(id => recordingOf(id)!).sort((a, b) => a.startTime - b.startTime)) {
    const end = startTime + duration
    heard += Math.max(0, end - Math.max(startTime, until))
    until = Math.max(until, end)
  }
  return heard
}

/** How long the reception took; 0 without a recording. If no end was entered, this is the length of the recordings. */
export function lengthOf(visit: Visit): number {
  if (!isRecorded(visit))
    return 0
  return visit.endTime - visit.startTime || recordedMs(visit)
}
export const minutesOf = (visit: Visit) => Math.round(lengthOf(visit) / MINUTE)

export const visitOf = (id: string) => visits.find(visit => visit.id === id)
export const visitOfRecording = (recordingId: string) => visits.find(({ recordingIds }) => recordingIds.includes(recordingId))
