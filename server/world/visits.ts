import type { Customer } from './customers'
import type { Recording } from './recordings'
import { DAY, startOfDay } from '@/utils/date'
import { createChance } from './chance'
import { customers } from './customers'
import { recording, recordings } from './recordings'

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
  /** How well the consultant did, out of 100. */
  score: number
}

const { whole, happens, one } = createChance(20260517)
const MINUTE = 60000
const reasons = [
  { visitLabel: 'other_customer_together', specialReason: '和其他客户一批', valid: true },
  { visitLabel: 'get_information', specialReason: '拿资料', valid: true },
  { visitLabel: 'competitive_review', specialReason: '竞品踩盘', valid: false },
]
const titles = ['', '首访接待', '复访接待', '三访接待', '四访接待', '五访接待']

let nextVisit = 41000
let nextRecording = 21000

function record(customer: Customer, order: number, startTime: number): Recording {
  return recording(String(++nextRecording), `${customer.name} ${titles[order]}`, customer.consultantId, startTime, { estateId: customer.estateId })
}

/** Visits lie some days apart, the last one up to two months ago, none in the future. */
function visitsOf(customer: Customer): Visit[] {
  const count = one([1, 1, 1, 2, 2, 3, 4, 5])
  let day = startOfDay() - whole(0, 60) * DAY
  const days = Array.from({ length: count }, () => {
    const own = day
    day -= whole(2, 14) * DAY
    return own
  }).reverse()
  return days.map((day, at) => {
    const order = at + 1
    const startTime = Math.min(day + whole(9 * 60, 17 * 60) * MINUTE, Date.now() - 2 * 60 * MINUTE)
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
      score: whole(62, 96),
    }
  })
}

const past = customers.flatMap(visitsOf)

/** Customers of the demo consultant who came again yesterday; nobody has bound a recording to these visits yet. */
function unrecorded(): Visit[] {
  const yesterday = startOfDay() - DAY
  const visitsBefore = ({ id }: Customer) => past.filter(({ customerId }) => customerId === id)
  return customers
    .filter(customer => customer.consultantId === '101' && customer.estateId === '501' && visitsBefore(customer).every(({ startTime }) => startTime < yesterday - DAY))
    .slice(0, 3)
    .map((customer, at) => {
      const startTime = yesterday + (10 * 60 + 28 + at * 95) * MINUTE
      return { id: String(++nextVisit), customerId: customer.id, estateId: '501', userId: '101', assistantIds: at ? [] : ['103'], order: visitsBefore(customer).length + 1, startTime, endTime: startTime + 50 * MINUTE, recordingIds: [], score: 80 + at }
    })
}

/** The newest first. */
export const visits: Visit[] = [...past, ...unrecorded()].sort((a, b) => b.startTime - a.startTime)

export const visitOf = (id: string) => visits.find(visit => visit.id === id)
export const visitOfRecording = (recordingId: string) => visits.find(({ recordingIds }) => recordingIds.includes(recordingId))
