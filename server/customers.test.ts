import type { Condition } from '@/utils/conditions'
import { expect, it } from 'vitest'
import { getCustomerList } from '@/api/customer'
import { cusVisitInfo, fetchSnapshotListApi, getTimeVisit, settingCopyTag, whiteSketchApi } from '@/api/customerDetail'
import { fetchAddVisitApi } from '@/api/visitOrder'
import { fromDate } from '@/utils/date'
import { asUser } from './asUser'
import { customers } from './world/customers'
import { visitsBy } from './world/customerVisits'
import { visitOf } from './world/visits'

const manager = '13600002104'

it('tells nothing of a customer of whom nothing is known', async () => {
  const me = await asUser(manager)
  const { data } = await me(fetchAddVisitApi, { phone: '13911113333', name: '新客户', userId: '101', visitTime: '2026-01-05 10:00:00' } as Parameters<typeof fetchAddVisitApi>[0])
  const { customerId: tavoId } = visitOf(data)!
  expect((await me(cusVisitInfo, { tavoId })).tagClassList).toEqual([])
  expect((await me(settingCopyTag, { tavoId })).map(({ fieldValue }) => fieldValue)).toEqual(['新客户'])
  expect((await me(whiteSketchApi, { tavoId })).data.sketch).toBe('')
})

it('counts the fifth and all later visits as one stage', async () => {
  const often = customers.find(customer => visitsBy(customer).length > 5)!
  const me = await asUser(manager, often.estateId)
  const changes = await me(fetchSnapshotListApi, { tavoId: often.id, page: 1, size: 100 })
  expect(changes.content!.filter(({ tagDesc }) => tagDesc.includes('五访及以上')).length).toBe(visitsBy(often).length - 4)
  expect((await me(getTimeVisit, { tavoId: often.id })).map(({ visitCount }) => visitCount).slice(0, 3)).toEqual([5, 5, 4])
})

it('finds by a period and a stage whoever made that visit in it', async () => {
  const me = await asUser(manager)
  const again = customers.find(customer => customer.estateId === '501' && visitsBy(customer).length === 3 && visitsBy(customer).every(({ special }) => !special))!
  const [first, second] = visitsBy(again)
  const period: Condition = { fieldCode: 'last_event_time', fieldFormat: 5, values: [first!, second!].map(({ startTime }) => fromDate(startTime, 'yyyy-MM-dd hh:mm:ss')) }
  const found = async (stage: string, conditions = [period]) => {
    const tempCondition = { groupIds: ['0'], conditions: [...conditions, { fieldCode: 'visit_status', fieldFormat: 2 as const, values: [stage] }] }
    return (await me(getCustomerList, { page: 1, size: 1000, groupId: '0', tempCondition })).content!.some(({ id }) => id === again.id)
  }
  expect([await found('1'), await found('2'), await found('3'), await found('3', [])]).toEqual([false, true, false, true])
})
