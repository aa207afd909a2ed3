import type { Customer } from '../customers/customers'
import type { Recording } from '../recordings/recordings'
import type { Visit } from './visits'
import { DAY, fromDate, MINUTE, startOfDay } from '@/utils/date'
import { consultantsIn } from '../account/people'
import { createRandom } from '../core/random'
import { customerOf, customers } from '../customers/customers'
import { modelIdsIn } from '../models/modelOutline'
import { createRecording, cutRecording, recordings } from '../recordings/recordings'

/** The receptions of the last months, with their recordings. */

const { randomInt, randomBool, randomItem } = createRandom(20260517)
const thisMinute = Math.floor(Date.now() / MINUTE) * MINUTE
const reasons = [
  { visitLabel: 'other_customer_together', specialReason: '和其他客户一批', valid: true },
  { visitLabel: 'get_information', specialReason: '拿资料', valid: true },
  { visitLabel: 'competitive_review', specialReason: '竞品踩盘', valid: false },
]
const titles = ['', '首访接待', '复访接待', '三访接待', '四访接待', '五访接待']

let nextVisit = 41000
export const nextVisitId = () => String(++nextVisit)
let nextRecording = 21000

function record(customer: Customer, order: number, startTime: number): Recording {
  customer.zeVovozId ??= `z${customer.id}`
  return createRecording(String(++nextRecording), `${customer.name} ${titles[order]}`, customer.consultantId, startTime, { estateId: customer.estateId })
}

/** Creates a customer's visits, some days apart. The last one is at most two months ago, for most customers much less, and never in the future. */
function visitsOf(customer: Customer): Visit[] {
  const count = randomItem([1, 1, 1, 2, 2, 3, 4, 5])
  let day = startOfDay() - Math.floor(randomInt(0, 60) ** 2 / 60) * DAY
  const days = Array.from({ length: count }, () => {
    const visitDay = day
    day -= randomInt(2, 14) * DAY
    return visitDay
  }).reverse()
  return days.map((day, at) => {
    const order = at + 1
    const startTime = Math.min(day + randomInt(9 * 60, 17 * 60) * MINUTE, thisMinute - (120 + nextVisit * 7 % 90) * MINUTE)
    const special = randomBool(0.08) ? randomItem(reasons) : undefined
    const visitRecording = !special && randomBool(0.85) ? record(customer, order, startTime) : undefined
    if (visitRecording)
      recordings.push(visitRecording)
    return {
      id: String(++nextVisit),
      customerId: customer.id,
      estateId: customer.estateId,
      userId: customer.consultantId,
      assistantIds: [],
      order,
      startTime,
      endTime: startTime + randomInt(15, 90) * MINUTE,
      special,
      recordingIds: visitRecording ? [visitRecording.id] : [],
      thoroughness: randomInt(62, 96),
      modelIds: visitRecording ? modelIdsIn(customer.estateId) : [],
    }
  })
}

const past = customers.flatMap(visitsOf)

const awaited = [3, 2] as const

/** Customers of the demo consultant who came again yesterday; nobody has bound a recording to these visits yet. */
function createUnrecordedVisits(): Visit[] {
  const yesterday = startOfDay() - DAY
  const visitsBefore = ({ id }: Customer) => past.filter(({ customerId }) => customerId === id)
  return customers
    .filter(({ consultantId, estateId }) => consultantId === '101' && estateId === '501')
    .filter(customer => visitsBefore(customer).every(({ startTime }) => startTime < yesterday - DAY))
    .slice(0, 3)
    .map((customer, at) => {
      const startTime = yesterday + (10 * 60 + 28 + at * 95) * MINUTE
      return {
        id: String(++nextVisit),
        customerId: customer.id,
        estateId: '501',
        userId: '101',
        assistantIds: at ? [] : ['103'],
        order: visitsBefore(customer).length + 1,
        startTime,
        endTime: startTime + 50 * MINUTE,
        recordingIds: [],
        modelIds: [],
        waitSyncState: awaited[at],
      }
    })
}

const newestFirst = (a: Visit, b: Visit) => b.startTime - a.startTime
export const visits: Visit[] = [...past, ...createUnrecordedVisits()].sort(newestFirst)

/** The sister app has written the visit orders of the customers whom it knows. */
for (const visit of visits) {
  const { thirdId } = customerOf(visit.customerId)!
  visit.thirdId = thirdId && `${thirdId}-${visit.order}`
}

/** Moves a visit in time, together with its recordings. */
function move(visit: Visit, by: number): void {
  for (const fact of [visit, ...recordings.filter(({ id }) => visit.recordingIds.includes(id))])
    fact.startTime += by
  visit.endTime += by
}

const assistantRandom = createRandom(20260519)
for (const visit of visits) {
  const colleagues = consultantsIn(visit.estateId).filter(({ id }) => id !== visit.userId)
  if (colleagues.length && assistantRandom.randomBool(0.2))
    visit.assistantIds = assistantRandom.randomItems(colleagues, assistantRandom.randomInt(1, 2)).map(({ id }) => id)
}

/** 贺一鸣 received these customers first. He has left the company, and 沈立 looks after them now. */
const handedOver = visits
  .filter(({ estateId, userId }) => estateId === '501' && userId === '105')
  .filter(({ order, startTime }) => order === 1 && startTime < Date.now() - 10 * DAY)
for (const visit of handedOver) {
  visit.userId = '113'
  recordings.filter(({ id }) => visit.recordingIds.includes(id)).forEach(recording => recording.userId = '113')
}

/** The demo consultant had a full day yesterday: two more of her customers came in the morning, one of them for the first time. */
const yesterday = startOfDay() - DAY
const isLatest = (visit: Visit) => visits.find(({ customerId }) => customerId === visit.customerId) === visit
const lately = visits
  .filter(({ estateId, userId }) => estateId === '501' && userId === '101')
  .filter(visit => visit.recordingIds.length && visit.startTime < yesterday && isLatest(visit))
for (const [at, visit] of [lately.find(({ order }) => order === 1), lately.find(({ order }) => order > 1)].entries()) {
  move(visit!, yesterday + (8.5 + at) * 60 * MINUTE - visit!.startTime)
}

/** Moves the earlier visits of the most frequent customers back by a season, so that the last quarter can be compared with the one before. */
const SEASON = 100 * DAY
const visitCounts = new Map<string, number>()
for (const { customerId } of visits)
  visitCounts.set(customerId, (visitCounts.get(customerId) ?? 0) + 1)
visits.filter(({ customerId, order }) => order < visitCounts.get(customerId)! - 2).forEach(visit => move(visit, -SEASON))

/** The demo consultant spent all of yesterday in one project, so her visits in other projects move back by two days. */
visits.filter(({ estateId, userId }) => estateId !== '501' && userId === '101').forEach(visit => move(visit, -2 * DAY))
visits.sort(newestFirst)

/** Moves visits back until no consultant receives two customers at once, or a customer at night. */
const PAUSE = 5 * MINUTE
const busyFrom = new Map<string, number>()
for (const visit of visits) {
  const overlap = visit.endTime + PAUSE - (busyFrom.get(visit.userId) ?? Infinity)
  if (overlap > 0)
    move(visit, -overlap)
  const hour = Number(fromDate(visit.startTime, 'hh'))
  if (hour < 8 || hour > 20)
    move(visit, -DAY / 2)
  busyFrom.set(visit.userId, visit.startTime)
}
visits.sort(newestFirst)

/** Recordings that couldn't be analysed or transcribed. */
const troubles: Partial<Recording>[] = [{ status: 6 }, { status: 5 }]
const visitsWithoutRecording = visits
  .filter(({ userId, assistantIds }) => userId === '102' && !assistantIds.length)
  .filter(({ special, recordingIds }) => !special && !recordingIds.length)
visitsWithoutRecording.slice(0, troubles.length).forEach((visit, at) => {
  const recording = createRecording(String(++nextRecording), '来访录音', visit.userId, visit.startTime, { ...troubles[at], transcriptList: [] })
  recordings.push(recording)
  Object.assign(visit, { recordingIds: [recording.id], modelIds: modelIdsIn(visit.estateId) })
})

/** Some assistants wore a badge, too: it has recorded what they showed. */
const assisted = visits.filter(({ id, assistantIds, recordingIds }) => assistantIds.length && recordingIds.length && Number(id) % 2)
for (const { customerId, assistantIds: [assistantId], startTime, estateId, recordingIds } of assisted) {
  const recording = createRecording(String(++nextRecording), `${customerOf(customerId)!.name} 辅销讲解`, assistantId!, startTime + 10 * MINUTE, { estateId, ...cutRecording(58762, 136400) })
  recordings.push(recording)
  recordingIds.push(recording.id)
}

/** Two friends came to 许静宜 together, for the first time: one recording holds both. */
const firstOnes = visits.filter(({ userId, order, special }) => userId === '103' && order === 1 && !special)
const friend = firstOnes.find(({ customerId, recordingIds }) => visitCounts.get(customerId) === 1 && !recordingIds.length)!
const { startTime, endTime, recordingIds, modelIds, thoroughness } = firstOnes.find(({ recordingIds }) => recordingIds.length === 1)!
Object.assign(friend, { startTime, endTime, recordingIds: [...recordingIds], modelIds, thoroughness })
visits.sort(newestFirst)
