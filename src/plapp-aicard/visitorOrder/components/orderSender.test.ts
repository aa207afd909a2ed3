import type { NewVisit, NextStep } from '@/api/visitOrder'
import { expect, it } from 'vitest'
import { NO_ANSWER, setSender } from '@/api/endpoint'
import { fetchVisitAddNext } from '@/api/visitOrder'
import { orderSender } from './orderSender'

const lost = { code: NO_ANSWER, data: null }
const refused = { code: '1', msg: '没有该客户的权限', data: null }
const made = { code: '0', data: 'made' }
const visitOf = (id: string, userId: string) => ({ id: '11001', sameDayLastVisitId: id, sameDayLastVisitUserIds: [userId] })

it.each([
  ['arrived, but its answer was lost', lost, visitOf('arrived', '101'), 'arrived'],
  ['got lost', lost, undefined, 'made'],
  ['got lost, and a colleague has received the customer meanwhile', lost, visitOf('theirs', '102'), 'made'],
  ['got lost, and the consultant had received the customer before', lost, visitOf('earlier', '101'), 'made'],
  ['was refused', refused, visitOf('theirs', '101'), 'made'],
])('creates one visit in two tries if the first order %s', async (_, first, preciseCustomer, expected) => {
  const answers = [() => Promise.reject(first), async () => made]
  setSender(async ({ url }) => url === fetchVisitAddNext.path ? { code: '0', data: { matchType: 1, preciseCustomer } } : answers.shift()!())
  const send = orderSender({ match: { matchType: 2, suspectedCustomers: [visitOf('earlier', '101')] } } as unknown as NextStep)
  const order = { userId: '101' } as NewVisit
  await expect(send(order)).rejects.toBe(first)
  await expect(send(order)).resolves.toEqual({ id: expected, isSameOrder: true })
  // The page of the visit could not be loaded, so the user sends the order again, perhaps with another name.
  await expect(send({ ...order })).resolves.toEqual({ id: expected, isSameOrder: true })
  await expect(send({ ...order, name: '王女士' })).resolves.toEqual({ id: expected, isSameOrder: false })
})
