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

/** `expected`: the index of the order that belongs to each reception. */
it.each([
  { of: 'customer came before the start', orders: [byDesk(0)], receptions: [[10, 40]], expected: [0] },
  { of: 'desk writes the order after the start', orders: [byDesk(12, 10)], receptions: [[10, 40]], expected: [0] },
  { of: 'one came at the start, another before', orders: [byDesk(0), byDesk(32, 30)], receptions: [[30, 50], [55, 70]], expected: [1, undefined] },
  { of: 'customer waited for 50 minutes', orders: [byDesk(0)], receptions: [[50, 70]], expected: [0] },
  { of: 'customer came over an hour before', orders: [byDesk(0)], receptions: [[70, 90]], expected: [undefined] },
  { of: 'customer was already received', orders: [byDesk(0)], receptions: [[5, 30], [35, 60]], expected: [0, undefined] },
  { of: 'second customer waits for their turn', orders: [byDesk(0), byDesk(25)], receptions: [[5, 30], [31, 60]], expected: [0, 1] },
  { of: 'first reception has no visit order', orders: [byDesk(25)], receptions: [[5, 30], [31, 60]], expected: [undefined, undefined] },
  { of: 'two customers wait at the same time', orders: [byDesk(0), byDesk(3)], receptions: [[5, 30]], expected: [undefined] },
  { of: 'order written before the reception', orders: [byConsultant(0)], receptions: [[5, 30]], expected: [0] },
  { of: 'orders written during the receptions', orders: [byConsultant(20), byConsultant(50)], receptions: [[0, 30], [31, 60]], expected: [0, 1] },
  { of: 'order written after the reception', orders: [byConsultant(40, 10)], receptions: [[5, 30], [35, 60]], expected: [0, undefined] },
  { of: 'order written just after the end', orders: [byConsultant(99, 98)], receptions: [[60, 98.5]], expected: [0] },
  { of: 'customer came shortly before the end', orders: [byConsultant(99, 90)], receptions: [[60, 98.5]], expected: [undefined] },
  { of: 'customer waited for a reception to end', orders: [byConsultant(40, 28)], receptions: [[5, 30], [35, 60]], expected: [undefined, 0] },
  { of: 'customer came between two receptions', orders: [byConsultant(33)], receptions: [[5, 30], [35, 60]], expected: [undefined, undefined] },
  { of: 'first customer received without badge', orders: [byConsultant(42, 0), byConsultant(72, 45)], receptions: [[45, 70]], expected: [1] },
  { of: 'two orders for the same reception', orders: [byDesk(0), byConsultant(20)], receptions: [[5, 30], [35, 60]], expected: [undefined, undefined] },
])('matches receptions with visit orders: $of', ({ of: userId, orders, receptions, expected }) => {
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

it('does not match a reception with a customer who only fetched a brochure', () => {
  const consultant = { userId: 'brochure', estateId: '501' }
  const visit = addVisit({ ...consultant, customerId: '', assistantIds: [], order: 1, startTime: Date.now() })
  matchOrder(visit, 'desk')
  visit.special = { visitLabel: 'get_information', specialReason: '拿资料', valid: true }
  expect(visitOrderOf(beginReception(consultant))).toBeUndefined()
})

it('does not match the next reception with a customer who was registered again during this one', () => {
  const consultant = { userId: 'joined', estateId: '501' }
  const ago = (minutes: number) => Date.now() - minutes * 60000
  const write = (startTime: number) => matchOrder(addVisit({ ...consultant, customerId: '11001', assistantIds: [], order: 1, startTime }), 'colleague')
  write(ago(30))
  const reception = beginReception(consultant, ago(25))
  write(ago(20))
  endReception(reception)
  expect(visitOrderOf(beginReception(consultant))).toBeUndefined()
})
