import { expect, it } from 'vitest'
import { addVisit } from '../visits/visits'
import { begin, finish } from './receptions'
import { isUnderWay, orderOf } from './visitOrders'

/** Orders and receptions by their minutes; `whose`: which order each reception has. */
it.each([
  { of: 'who has come before the start', orders: [0], receptions: [[10, 40]], whose: [0] },
  { of: 'who has it written after the start', orders: [12], receptions: [[10, 40]], whose: [0] },
  { of: 'who was received late', orders: [0], receptions: [[50, 70]], whose: [0] },
  { of: 'who came long before', orders: [0], receptions: [[70, 90]], whose: [undefined] },
  { of: 'who has been received already', orders: [0], receptions: [[5, 30], [35, 60]], whose: [0, undefined] },
  { of: 'who waits while another one is received', orders: [0, 25], receptions: [[5, 30], [31, 60]], whose: [0, 1] },
  { of: 'who waits while one without an order is received', orders: [25], receptions: [[5, 30], [31, 60]], whose: [undefined, 0] },
  { of: 'who left without a reception', orders: [0, 40], receptions: [[41, 60]], whose: [1] },
])('knows the order $of', ({ of: userId, orders, receptions, whose }) => {
  const consultant = { userId, estateId: '501' }
  const time = (minute = 0) => Date.now() - (100 - minute) * 60000
  const visits = orders.map(minute => addVisit({ ...consultant, customerId: '', assistantIds: [], order: 1, startTime: time(minute) }))
  const begun = receptions.map(([start, end]) => {
    const reception = begin(consultant, time(start))
    const order = orderOf(reception)
    expect(visits.filter(isUnderWay)).toEqual(order ? [order] : [])
    finish(reception, time(end))
    return reception
  })
  expect(begun.map(orderOf)).toEqual(whose.map(at => at === undefined ? undefined : visits[at]))
  expect(visits.some(isUnderWay)).toBe(false)
})
