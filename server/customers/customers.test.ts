import type { Visit } from '../visits/visits'
import type { Condition } from '@/utils/conditions'
import { expect, it } from 'vitest'
import { customerListSearch, getCustomerList, getGroupDetails, saveGroupDetails } from '@/api/customer'
import { cusVisitInfo, fetchIgnoreTodoApi, fetchMemoApi, fetchSnapshotListApi, getTimeVisit, getTodoList, settingCopyTag, whiteSketchApi } from '@/api/customerDetail'
import { editPageConfigApi, fetchPageConfigApi, fetchPageConfigStatusApi, fetchPageConfigTopUpSaveApi } from '@/api/pageConfig'
import { fetchUnbindVisitPageApi } from '@/api/visitList'
import { fetchAddVisitApi, fetchVisitAddNext } from '@/api/visitOrder'
import { fromDate } from '@/utils/date'
import { cardsFor } from '../chat/notify'
import { asUser } from '../core/asUser'
import { formatTimestamp } from '../core/texts'
import { visitOf, visits } from '../visits/visits'
import { customerOf, customers } from './customers'
import { visitsBy } from './customerVisits'

const [chen, manager] = ['13600002085', '13600002104']

it('shows no tags and no sketch for a new customer', async () => {
  const me = await asUser(manager)
  const visitId = await me(fetchAddVisitApi, { phone: '13911113333', name: '新客户', userId: '101', visitTime: '2026-01-05 10:00:00' } as Parameters<typeof fetchAddVisitApi>[0])
  const { customerId: tavoId } = visitOf(visitId)!
  expect((await me(cusVisitInfo, { tavoId })).tagClassList).toEqual([])
  expect((await me(settingCopyTag, { tavoId })).map(({ fieldValue }) => fieldValue)).toEqual(['新客户'])
  expect((await me(whiteSketchApi, { tavoId })).data.sketch).toBe('')
})

it('replaces the placeholder name of a customer with the real name, but not back', async () => {
  const me = await asUser(chen)
  const order = { phone: '13911115555', userId: '101', visitTime: '2026-01-05 10:00:00' } as Parameters<typeof fetchAddVisitApi>[0]
  const { customerId } = visitOf(await me(fetchAddVisitApi, { ...order, name: '客户5555' }))!
  for (const name of ['王建国', '客户5555'])
    await me(fetchAddVisitApi, { ...order, customerId, name })
  expect(customerOf(customerId)!.name).toBe('王建国')
})

it('finds a customer regardless of letter case, and by full-width digits', async () => {
  const me = await asUser(chen)
  await me(fetchAddVisitApi, { phone: '13911118888', name: 'Vivian王', userId: '101', visitTime: '2026-01-05 10:00:00' } as Parameters<typeof fetchAddVisitApi>[0])
  for (const key of ['vivian', '１１１１８８８８'])
    expect((await me(customerListSearch, { key, page: 1, size: 10 })).content).toMatchObject([{ cusName: 'Vivian王' }])
})

it('creates only one customer when two colleagues register the same phone number', async () => {
  const order = { phone: '13911117777', name: '罗以宁', visitTime: '2026-01-05 10:00:00' } as Parameters<typeof fetchAddVisitApi>[0]
  const register = async (who: string, userId: string) => {
    const me = await asUser(who)
    return visitOf(await me(fetchAddVisitApi, { ...order, userId }))!.customerId
  }
  expect(await register(manager, '103')).toBe(await register(chen, '101'))
})

it('completes a partly hidden phone number when the full number is entered', async () => {
  const me = await asUser(chen)
  const visitTime = '2026-01-05 10:00:00'
  const order = { name: '新客户', userId: '101', visitTime } as Parameters<typeof fetchAddVisitApi>[0]
  const { customerId } = visitOf(await me(fetchAddVisitApi, { ...order, phone: '139****4444' }))!
  for (const phone of ['13911114444', '139****4444'])
    await me(fetchAddVisitApi, { ...order, customerId, phone })
  const request = { isFullPhone: true, phone: '13911114444', phonePrefix: '139', phoneSuffix: '4444', visitTime } as Parameters<typeof fetchVisitAddNext>[0]
  expect(await me(fetchVisitAddNext, request)).toMatchObject({ matchType: 1, preciseCustomer: { id: customerId } })
})

it('counts the fifth and all later visits as one stage', async () => {
  const often = customers.find(customer => visitsBy(customer).length > 5)!
  const me = await asUser(manager, often.estateId)
  const changes = await me(fetchSnapshotListApi, { tavoId: often.id, page: 1, size: 100 })
  expect(changes.content!.filter(({ tagDesc }) => tagDesc.includes('五访及以上')).length).toBe(visitsBy(often).length - 4)
  expect((await me(getTimeVisit, { tavoId: often.id })).map(({ visitCount }) => visitCount).slice(0, 3)).toEqual([5, 5, 4])
})

it('filters customers by the visit stage that they reached in the chosen period', async () => {
  const me = await asUser(manager)
  const hasThree = (visits: Visit[]) => visits.map(({ order, special }) => special ? 0 : order).join() === '1,2,3'
  const again = customers.find(customer => customer.estateId === '501' && hasThree(visitsBy(customer)))!
  const [first, second] = visitsBy(again)
  const period: Condition = { fieldCode: 'last_event_time', fieldFormat: 5, values: [first!, second!].map(({ startTime }) => fromDate(startTime, 'yyyy-MM-dd hh:mm:ss')) }
  const isListed = async (stage: string, conditions = [period]) => {
    const tempCondition = { groupIds: ['0'], conditions: [...conditions, { fieldCode: 'visit_status', fieldFormat: 2 as const, values: [stage] }] }
    return (await me(getCustomerList, { page: 1, size: 1000, groupId: '0', tempCondition })).content!.some(({ id }) => id === again.id)
  }
  expect([await isListed('1'), await isListed('2'), await isListed('3'), await isListed('3', [])]).toEqual([false, true, false, true])
})

it('shows the reminder to bind a recording only to users who can see the visit', async () => {
  const mine = customers.find(({ consultantId, estateId, zeVovozId }) => consultantId === '101' && estateId === '501' && zeVovozId)!
  const visitTime = formatTimestamp(Date.now() - 5 * 3600000)
  const order = { customerId: mine.id, phone: mine.phone, name: mine.name, userId: '102', visitTime } as Parameters<typeof fetchAddVisitApi>[0]
  const visitId = await (await asUser(manager))(fetchAddVisitApi, order)
  for (const [phone, seesIt] of [[chen, false], [manager, true]] as const) {
    const me = await asUser(phone)
    const todos = await me(getTodoList, { tavoId: mine.id })
    expect(todos.some(({ id }) => id === `${mine.id}-bind-${visitId}`)).toBe(seesIt)
    expect((await me(cusVisitInfo, { tavoId: mine.id })).todoCount).toBe(todos.length)
    const { content } = await me(fetchUnbindVisitPageApi, { cusId: mine.zeVovozId!, page: 1, size: 10 })
    expect(content!.some(({ visit }) => visit!.id === visitId)).toBe(seesIt)
  }
})

it('keeps a reminder for the consultant when the manager ignores it', async () => {
  const [me, lead] = [await asUser(chen), await asUser(manager)]
  const { customerId: tavoId } = visits.find(({ userId, estateId }) => userId === '101' && estateId === '501')!
  const ids = async (ask: typeof me) => (await ask(getTodoList, { tavoId })).map(({ id }) => id)
  const todoId = (await ids(me))[0]!
  await lead(fetchIgnoreTodoApi, { todoId })
  expect(await ids(lead)).not.toContain(todoId)
  expect(await ids(me)).toContain(todoId)
})

it('sends a reminder to the user who set it, even if a colleague has edited the memo', async () => {
  const me = await asUser(chen)
  const { id: tavoId, name } = customers.find(({ consultantId, estateId }) => consultantId === '101' && estateId === '501')!
  const reminderTime = formatTimestamp(Date.now() + 2000)
  await me(fetchMemoApi, { tavoId, memo: '请回电', reminderTime })
  await (await asUser(manager))(fetchMemoApi, { tavoId, memo: '请回电，带月供测算表', reminderTime })
  const told = () => JSON.stringify(cardsFor('101').at(-1))
  expect(told()).not.toContain('带月供测算表')
  await expect.poll(told, { timeout: 10000 }).toContain('带月供测算表')
  expect(told()).toContain(name)
})

it('renames shortcuts with their group or customer, keeps custom names, and pins no customer twice', async () => {
  const me = await asUser(chen)
  const estateId = '501'
  const pinned = async () => (await me(fetchPageConfigApi, { estateId })).data.pinTopUps
  const [toGroup, toCustomer] = (await pinned()).toSorted((a, b) => b.type.localeCompare(a.type))
  const id = toGroup!.bizId!
  const rename = async (groupName: string) => {
    const { rule } = await me(getGroupDetails, { id })
    await me(saveGroupDetails, { id, groupName, rule: JSON.parse(rule) })
    return (await pinned()).find(({ bizId }) => bizId === id)!.name
  }
  expect(await rename('学区客户')).toBe('学区客户')
  await me(editPageConfigApi, { appTopUpId: toGroup!.id, name: '常看' })
  expect(await rename('学区优先')).toBe('常看')

  const { id: _, ...customer } = toCustomer!
  const path = `/plapp-customer/detail/index?id=${customer.bizId}&collaborateId=9&sourceType=LIST`
  expect((await me(fetchPageConfigStatusApi, { estateId, path })).data).toEqual({ id: toCustomer!.id, ifHidden: false })
  await me(fetchPageConfigTopUpSaveApi, { estateId, ...customer, path })
  customerOf(customer.bizId!)!.name = '王建国'
  expect((await pinned()).map(({ name }) => name).sort()).toEqual(['常看', '王建国'])
})
