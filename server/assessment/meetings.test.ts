import { afterEach, expect, it, vi } from 'vitest'
import { entryTypes, fetchDizevSopSubmitApi, fetchLastDizevSopApi, fetchSopACorrectionApi, fetchSopDetailV2Api, fetchSopNeedFieldApi, fetchTavoDizevDetailV2Api, getDizevPage, getDizevRate } from '@/api/assessmentMeeting'
import { getCustomerList } from '@/api/customer'
import { cusVisitInfo } from '@/api/customerDetail'
import { asUser } from '../core/asUser'
import { chen, manager } from '../core/writes'
import { isUnderWay } from '../reception/visitOrders'
import { visitOf } from '../visits/visits'

afterEach(() => void vi.useRealTimers())

const leads = await asUser(manager)
const consults = await asUser(chen)
const all = { page: 1, size: 500, statusList: [], startTime: '', endTime: '' }

it('lists all tables for managers, only their own for consultants, and filters the list', async () => {
  const { content: rows = [], total } = await leads(getDizevPage, all)
  expect(total).toBe(rows.length)
  expect(rows.some(({ eventRecordId }) => isUnderWay(visitOf(eventRecordId.slice(1))!))).toBe(false)
  const ownRows = (await consults(getDizevPage, all)).content!
  expect(ownRows.length).toBeLessThan(rows.length)
  expect(rows.map(({ eventRecordId }) => eventRecordId)).toEqual(expect.arrayContaining(ownRows.map(({ eventRecordId }) => eventRecordId)))

  const waiting = rows.filter(({ status }) => status === 0)
  const { createTime = '' } = waiting.at(-1)!
  const { content: ofThen } = await leads(getDizevPage, { ...all, statusList: ['0'], startTime: createTime, endTime: createTime })
  expect(ofThen).toEqual(waiting.filter(row => row.createTime === createTime))
  const { content: ofChen } = await leads(getDizevPage, { ...all, userIds: ['101'] })
  expect(ofChen!.every(({ majorUserName }) => majorUserName === '陈婉清')).toBe(true)

  const rates = await leads(getDizevRate, { eventRecordIds: waiting.map(({ eventRecordId }) => eventRecordId) })
  expect(Object.keys(rates)).toHaveLength(waiting.length)
  expect(Object.values(rates).every(rate => rate > 0 && rate < 100)).toBe(true)
})

it('reminds the manager until the meeting is held, and completes its record after the corrections', async () => {
  const isCall = ({ linkCode }: { linkCode?: string }) => linkCode === 'dizev_cus_sale_perfect'
  const reminded = async () => {
    const { content } = await leads(getCustomerList, { page: 1, size: 500, groupId: '2' })
    return content!.filter(({ todos }) => todos!.some(isCall))
  }
  const [customer] = await reminded()
  const tavoId = customer!.id
  const { todoList } = await leads(cusVisitInfo, { tavoId })
  const { visitId } = JSON.parse(todoList.find(isCall)!.params!)
  const last = async () => (await leads(fetchLastDizevSopApi, { tavoId, type: entryTypes.recorded })).data
  const stage = { visitId, customerId: tavoId, type: entryTypes.recorded, fileId: '', duration: 240, stage: 1 }

  expect(await leads(fetchDizevSopSubmitApi, { ...stage, fileId: 'nowhere' })).toMatchObject({ code: '1' })
  expect(await last()).toBeNull()
  const { data: id } = await leads(fetchDizevSopSubmitApi, stage)
  expect(await last()).toMatchObject({ id, stage: 1, visitId })
  expect(await reminded()).toContainEqual(expect.objectContaining({ id: tavoId }))

  await leads(fetchDizevSopSubmitApi, { ...stage, id, stage: 2, duration: 600 })
  expect(await reminded()).not.toContainEqual(expect.objectContaining({ id: tavoId }))
  expect(await last()).toMatchObject({ id, stage: 2, status: 0 })

  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 11000 })
  expect(await last()).toMatchObject({ id, stage: 3, status: 2 })
  const { summary } = (await leads(fetchSopDetailV2Api, { sopId: id })).data
  expect(summary).toContain(customer!.cusName)
  const { data: changes } = await leads(fetchSopNeedFieldApi, { sopId: id })
  const fields = changes.map(({ newFieldValue: fieldValue, ...field }) => ({ ...field, fieldValue }))
  await leads(fetchSopACorrectionApi, { sopId: id, fields })
  expect((await leads(fetchSopNeedFieldApi, { sopId: id })).data).toEqual([])
  expect((await leads(fetchSopDetailV2Api, { sopId: id })).data).toMatchObject({ status: 3, summary, duration: 600 })
  const { eventRecordInfos } = await leads(fetchTavoDizevDetailV2Api, { customerId: tavoId })
  expect(eventRecordInfos![0]).toMatchObject({ type: entryTypes.recorded, bizId: id, duration: 600 })
})
