import type { Customer } from './customers'
import type { Recording } from './recordings'
import { DAY, startOfDay } from '@/utils/date'
import { createChance } from './chance'
import { customers } from './customers'
import { modelsOf } from './modelOutline'
import { people } from './people'
import { projectOf } from './places'
import { recording, recordingOf, recordings } from './recordings'

export interface Visit {
  id: string
  customerId: string
  estateId: string
  /** Who receives the customer, and who helps. */
  userId: string
  assistantIds: string[]
  /** 1 for the first visit. */
  order: number
  startTime: number
  endTime: number
  /** Why it does not count as a normal visit. */
  special?: { visitLabel: string, specialReason: string, valid: boolean }
  recordingIds: string[]
  /** Nothing is bound yet: 2 the recording is awaited, 3 it is on its way. */
  waitSyncState?: 2 | 3
  /** How much of what the models ask for the consultant gets through, in percent. */
  thoroughness?: number
  /** The models that judge it. */
  modelIds: string[]
  /** Until then the analysis runs. */
  analysedAt?: number
}

const { whole, happens, one } = createChance(20260517)
const MINUTE = 60000
const reasons = [
  { visitLabel: 'other_customer_together', specialReason: '和其他客户一批', valid: true },
  { visitLabel: 'get_information', specialReason: '拿资料', valid: true },
  { visitLabel: 'competitive_review', specialReason: '竞品踩盘', valid: false },
]
const titles = ['', '首访接待', '复访接待', '三访接待', '四访接待', '五访接待']

/** All that the company has. */
export const modelIdsIn = (estateId: string) => modelsOf(projectOf(estateId)!.tenantId).map(({ id }) => id)

let nextVisit = 41000
let nextRecording = 21000

function record(customer: Customer, order: number, startTime: number): Recording {
  return recording(String(++nextRecording), `${customer.name} ${titles[order]}`, customer.consultantId, startTime, { estateId: customer.estateId })
}

/** Visits lie some days apart, the last one up to two months ago, most of them lately; none in the future. */
function visitsOf(customer: Customer): Visit[] {
  const count = one([1, 1, 1, 2, 2, 3, 4, 5])
  let day = startOfDay() - Math.floor(whole(0, 60) ** 2 / 60) * DAY
  const days = Array.from({ length: count }, () => {
    const own = day
    day -= whole(2, 14) * DAY
    return own
  }).reverse()
  return days.map((day, at) => {
    const order = at + 1
    const startTime = Math.min(day + whole(9 * 60, 17 * 60) * MINUTE, Date.now() - (120 + nextVisit * 7 % 90) * MINUTE)
    const special = happens(0.08) ? one(reasons) : undefined
    const own = !special && happens(0.85) ? record(customer, order, startTime) : undefined
    if (own)
      recordings.push(own)
    return {
      id: String(++nextVisit),
      customerId: customer.id,
      estateId: customer.estateId,
      userId: customer.consultantId,
      assistantIds: [],
      order,
      startTime,
      endTime: startTime + whole(15, 90) * MINUTE,
      special,
      recordingIds: own ? [own.id] : [],
      thoroughness: whole(62, 96),
      modelIds: own ? modelIdsIn(customer.estateId) : [],
    }
  })
}

const past = customers.flatMap(visitsOf)

const awaited = [3, 2] as const

/** Customers of the demo consultant who came again yesterday; nobody has bound a recording to these visits yet. */
function unrecorded(): Visit[] {
  const yesterday = startOfDay() - DAY
  const visitsBefore = ({ id }: Customer) => past.filter(({ customerId }) => customerId === id)
  return customers
    .filter(customer => customer.consultantId === '101' && customer.estateId === '501' && visitsBefore(customer).every(({ startTime }) => startTime < yesterday - DAY))
    .slice(0, 3)
    .map((customer, at) => {
      const startTime = yesterday + (10 * 60 + 28 + at * 95) * MINUTE
      return { id: String(++nextVisit), customerId: customer.id, estateId: '501', userId: '101', assistantIds: at ? [] : ['103'], order: visitsBefore(customer).length + 1, startTime, endTime: startTime + 50 * MINUTE, recordingIds: [], modelIds: [], waitSyncState: awaited[at] }
    })
}

/** The newest first. */
export const visits: Visit[] = [...past, ...unrecorded()].sort((a, b) => b.startTime - a.startTime)

const helping = createChance(20260519)
for (const visit of visits) {
  const colleagues = people.filter(({ id, posts }) => id !== visit.userId && posts.some(({ userStatus, estates }) => userStatus && estates.some(({ estateId, role }) => estateId === visit.estateId && role === 'consultant')))
  if (colleagues.length && helping.happens(0.2))
    visit.assistantIds = helping.some(colleagues, helping.whole(1, 2)).map(({ id }) => id)
}

/** 贺一鸣 has left. 沈立 looks after the customers whom he received first. */
for (const visit of visits.filter(({ estateId, userId, order, startTime }) => estateId === '501' && userId === '105' && order === 1 && startTime < Date.now() - 10 * DAY)) {
  visit.userId = '113'
  recordings.filter(({ id }) => visit.recordingIds.includes(id)).forEach(recording => recording.userId = '113')
}

/** The demo consultant had a full day yesterday: two more of her customers came in the morning, one of them for the first time. */
const yesterday = startOfDay() - DAY
const lately = visits.filter(visit => visit.estateId === '501' && visit.userId === '101' && visit.recordingIds.length && visit.startTime < yesterday && visits.find(({ customerId }) => customerId === visit.customerId) === visit)
for (const [at, visit] of [lately.find(({ order }) => order === 1), lately.find(({ order }) => order > 1)].entries()) {
  const later = yesterday + (8.5 + at) * 60 * MINUTE - visit!.startTime
  for (const fact of [visit!, ...recordings.filter(({ id }) => visit!.recordingIds.includes(id))])
    fact.startTime += later
  visit!.endTime += later
}
visits.sort((a, b) => b.startTime - a.startTime)

/** Recordings that the analysis could make nothing of. */
const troubles: Partial<Recording>[] = [{ status: 6 }, { status: 5 }]
visits.filter(({ userId, assistantIds, special, recordingIds }) => userId === '102' && !assistantIds.length && !special && !recordingIds.length).slice(0, troubles.length).forEach((visit, at) => {
  const own = recording(String(++nextRecording), '来访录音', visit.userId, visit.startTime, { ...troubles[at], transcriptList: [] })
  recordings.push(own)
  Object.assign(visit, { recordingIds: [own.id], modelIds: modelIdsIn(visit.estateId) })
})

/** One that a user writes down; how long it took is told by its recordings. */
export function addVisit(known: Pick<Visit, 'customerId' | 'estateId' | 'userId' | 'assistantIds' | 'order' | 'startTime'>): Visit {
  const added: Visit = { ...known, id: String(++nextVisit), endTime: known.startTime, recordingIds: [], modelIds: [] }
  visits.push(added)
  visits.sort((a, b) => b.startTime - a.startTime)
  return added
}

const ANALYSIS_MS = 20000

/** Without models of its company those that judged it before do so again. A visit whose end nobody wrote down took as long as its recordings. */
export function analyse(visit: Visit, modelIds: string[] = []): void {
  const chosen = modelIdsIn(visit.estateId).filter(id => modelIds.includes(id))
  if (chosen.length)
    visit.modelIds = chosen
  if (visit.endTime === visit.startTime)
    visit.endTime += visit.recordingIds.reduce((sum, id) => sum + recordingOf(id)!.duration, 0)
  visit.analysedAt = Date.now() + ANALYSIS_MS
}

export const isRecorded = ({ recordingIds }: Visit) => recordingIds.length > 0

/** How long the reception took, as far as a recording tells. */
export const lengthOf = (visit: Visit) => isRecorded(visit) ? visit.endTime - visit.startTime : 0
export const minutesOf = (visit: Visit) => Math.round(lengthOf(visit) / MINUTE)

export const visitOf = (id: string) => visits.find(visit => visit.id === id)
export const visitOfRecording = (recordingId: string) => visits.find(({ recordingIds }) => recordingIds.includes(recordingId))
