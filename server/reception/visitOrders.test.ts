import type { Visit } from '../visits/visits'
import type { Reception } from './receptions'
import { expect, it, vi } from 'vitest'
import { addVisit } from '../visits/visits'
import { beginReception } from './receptions'
import { isUnderWay, matchOrder, visitOrderOf } from './visitOrders'
import { endReception } from './waiting'

/** A visit order: the minute in which it is written, and the minute in which the customer came. */
const byDesk = (written: number, came = written) => ({ written, came, isOwn: false })
const byConsultant = (written: number, came = written) => ({ written, came, isOwn: true })

const start = Date.now() - 100 * 60000

/** `expected`: which order each reception has. */
it.each([
  { of: 'who has come before the start', orders: [byDesk(0)], receptions: [[10, 40]], expected: [0] },
  { of: 'whom the desk writes down after the start', orders: [byDesk(12, 10)], receptions: [[10, 40]], expected: [0] },
  { of: 'whom the desk sends after another one left', orders: [byDesk(0), byDesk(32, 30)], receptions: [[30, 50], [55, 70]], expected: [1, undefined] },
  { of: 'who was received late', orders: [byDesk(0)], receptions: [[50, 70]], expected: [0] },
  { of: 'who came long before', orders: [byDesk(0)], receptions: [[70, 90]], expected: [undefined] },
  { of: 'who has been received already', orders: [byDesk(0)], receptions: [[5, 30], [35, 60]], expected: [0, undefined] },
  { of: 'who waits while another one is received', orders: [byDesk(0), byDesk(25)], receptions: [[5, 30], [31, 60]], expected: [0, 1] },
  { of: 'who may wait, or be received', orders: [byDesk(25)], receptions: [[5, 30], [31, 60]], expected: [undefined, undefined] },
  { of: 'who waits with another one', orders: [byDesk(0), byDesk(3)], receptions: [[5, 30]], expected: [undefined] },
  { of: 'whom the consultant writes down first', orders: [byConsultant(0)], receptions: [[5, 30]], expected: [0] },
  { of: 'whom the consultant writes down meanwhile', orders: [byConsultant(20), byConsultant(50)], receptions: [[0, 30], [31, 60]], expected: [0, 1] },
  { of: 'whom the consultant writes down afterwards', orders: [byConsultant(40, 10)], receptions: [[5, 30], [35, 60]], expected: [0, undefined] },
  { of: 'whom the consultant writes down at the end', orders: [byConsultant(99, 98)], receptions: [[60, 98.5]], expected: [0] },
  { of: 'who waits until the next one begins', orders: [byConsultant(99, 90)], receptions: [[60, 98.5]], expected: [undefined] },
  { of: 'who waited until another one left', orders: [byConsultant(40, 28)], receptions: [[5, 30], [35, 60]], expected: [undefined, 0] },
  { of: 'who may have left, or come', orders: [byConsultant(33)], receptions: [[5, 30], [35, 60]], expected: [undefined, undefined] },
  { of: 'who was received without the badge', orders: [byConsultant(42, 0), byConsultant(72, 45)], receptions: [[45, 70]], expected: [1] },
  { of: 'who came with another one', orders: [byDesk(0), byConsultant(20)], receptions: [[5, 30], [35, 60]], expected: [undefined, undefined] },
])('knows the order $of', ({ of: userId, orders, receptions, expected }) => {
  const consultant = { userId, estateId: '501' }
  const time = (minute = 0) => start + minute * 60000
  const visits: Visit[] = []
  const begun: Reception[] = []
  const events = [
    ...orders.map(({ written, came, isOwn }) => ({ minute: written, run() {
      visits.push(addVisit({ ...consultant, customerId: `${userId} ${written}`, assistantIds: [], order: 1, startTime: time(came) }))
      matchOrder(visits.at(-1)!, isOwn ? userId : 'desk')
    } })),
    ...receptions.flatMap(([start, end]) => [
      { minute: start!, run: () => void begun.push(beginReception(consultant, time(start))) },
      { minute: end!, run() {
        const order = visitOrderOf(begun.at(-1)!)
        expect(visits.filter(isUnderWay)).toEqual(order ? [order] : [])
        endReception(begun.at(-1)!, time(end))
      } },
    ]),
  ]
  for (const { minute, run } of events.sort((a, b) => a.minute - b.minute)) {
    vi.spyOn(Date, 'now').mockReturnValue(time(minute))
    run()
  }
  expect(begun.map(visitOrderOf)).toEqual(expected.map(at => at === undefined ? undefined : visits[at]))
  expect(visits.some(isUnderWay)).toBe(false)
})

it('gives the next recording to nobody who has only fetched a brochure', () => {
  const consultant = { userId: 'brochure', estateId: '501' }
  const visit = addVisit({ ...consultant, customerId: '', assistantIds: [], order: 1, startTime: Date.now() })
  matchOrder(visit, 'desk')
  visit.special = { visitLabel: 'get_information', specialReason: '拿资料', valid: true }
  expect(visitOrderOf(beginReception(consultant))).toBeUndefined()
})

it('does not wait again for a customer whose reception a colleague has joined', () => {
  const consultant = { userId: 'joined', estateId: '501' }
  const ago = (minutes: number) => Date.now() - minutes * 60000
  const write = (startTime: number) => matchOrder(addVisit({ ...consultant, customerId: '11001', assistantIds: [], order: 1, startTime }), 'colleague')
  write(ago(30))
  const reception = beginReception(consultant, ago(25))
  write(ago(20))
  endReception(reception)
  expect(visitOrderOf(beginReception(consultant))).toBeUndefined()
})
