import type { Assessment } from './assessments'
import type { TableField } from '@/utils/answers'
import { expect, it, vi } from 'vitest'
import {
  appDizevDraftTable,
  commitTableApi,
  completeTableWithOther,
  editFieldApi,
  editFieldV2Api,
  fetchDizevTableApi,
  getBatchTableVisits,
  getDizevCheckTableWithOther,
  getTableApi,
  shareToMeFlag,
} from '@/api/assessment'
import { getCustomerList } from '@/api/customer'
import { cusVisitInfo, fetchSnapshotListApi } from '@/api/customerDetail'
import { createChoiceAnswer, createTextAnswer, formatAnswer, getSelectedIds, toSave, toSubmit } from '@/utils/answers'
import { DAY } from '@/utils/date'
import { asUser } from '../core/asUser'
import { collaborationOf, grantAccess } from '../customers/collaborations'
import { conditionOn } from '../customers/customerFields'
import { customerOf, customers } from '../customers/customers'
import { visitOf } from '../visits/visits'
import { assessmentsIn, assessmentsOf } from './assessments'

const [consultant, colleague, manager] = ['13600002085', '13600002102', '13600002104']
const chen = await asUser(consultant)
const waiting = (await chen(getBatchTableVisits, { batchTableMessageId: 'm101' })).filter(({ status }) => !status)
const [first, second, third] = waiting.map(({ eventRecordId }) => eventRecordId) as [string, string, string]
const shared = waiting.at(-1)!.eventRecordId
const customerAt = (eventRecordId: string) => customerOf(visitOf(eventRecordId.slice(1))!.customerId)!

async function questions(eventRecordId: string): Promise<TableField[]> {
  const { checkList = [], emptyList = [], completeList = [] } = await chen(getDizevCheckTableWithOther, { eventRecordId })
  return [...checkList, ...emptyList, ...completeList]
}
function withAnswers(fields: TableField[], answers: Record<string, (field: TableField) => object>) {
  return fields.map(field => toSubmit({ ...field, ...answers[field.fieldId.slice('tag_'.length)]?.(field) }))
}

it('shows a submitted answer unchanged on the customer page, in the history and in the filters', async () => {
  const fieldDataList = withAnswers(await questions(first), {
    payment: field => createChoiceAnswer(field, ['商业贷款']),
    concerns: field => createChoiceAnswer(field, ['价格', 'other'], '安静, 向南'),
    downPayment: () => createTextAnswer('37.5'),
    area: () => createTextAnswer('108.50'),
    family: field => createChoiceAnswer(field, ['二人世界']),
    schooling: field => createChoiceAnswer(field, ['学龄前']),
  })
  expect(await chen(fetchDizevTableApi, { eventRecordId: first, fieldDataList })).toMatchObject({ code: '0' })

  const { id: tavoId } = customerAt(first)
  const { tagClassList } = await chen(cusVisitInfo, { tavoId })
  const tags = tagClassList.flatMap(({ tags }) => tags).map(({ tagName, tagValue }) => `${tagName} ${tagValue}`)
  expect(tags).toEqual(expect.arrayContaining(['客户关注点 价格、安静, 向南', '首付比例 37.5%', '意向面积（㎡） 108.50']))
  // Couples without children are not asked about schools, so that answer isn't saved.
  expect(tags.join()).not.toContain('子女就学')
  const { content: history } = await chen(fetchSnapshotListApi, { tavoId, page: 1, size: 5 })
  expect(history!.map(({ tagDesc }) => tagDesc)).toContain('首付比例更新为“37.5%”')
  const tempCondition = { groupIds: ['0'], conditions: [conditionOn('tag_downPayment', ['37.5', '37.5'])] }
  expect((await chen(getCustomerList, { page: 1, size: 50, groupId: '0', tempCondition })).content!.map(({ id }) => id)).toEqual([tavoId])
  expect((await questions(first)).filter(({ fieldId }) => fieldId === 'tag_concerns').map(formatAnswer)).toEqual(['价格,其他-安静, 向南'])
  const { content: everything } = await chen(fetchSnapshotListApi, { tavoId, page: 1, size: 100 })
  expect(everything!.filter(({ tagDesc }) => tagDesc === '首付比例更新为“37.5%”'), 'as if known since the first visit').toHaveLength(1)
})

it.each(['home', 'concerns'])('shows the old answer beside a changed one, until the old one is chosen again: %s', async (key) => {
  customerAt(second).profile.concerns = ['价格', '学区']
  const question = (await questions(second)).find(({ fieldId }) => fieldId === `tag_${key}`)!
  const was = getSelectedIds(question)
  const other = question.options!.find(({ valueId }) => !was.includes(valueId))!.valueId
  const oldValueAfter = async (ids: string[]) => {
    await chen(editFieldApi, { eventRecordId: second, fieldId: question.fieldId, ...createChoiceAnswer(question, ids) })
    const { classList } = await chen(completeTableWithOther, { eventRecordId: second })
    return classList!.flatMap(({ fieldList }) => fieldList).find(({ fieldId }) => fieldId === question.fieldId)!.oldValue
  }
  expect([await oldValueAfter([other]), await oldValueAfter(was)]).toEqual([was.join(), undefined])
})

it('refuses a table without a required answer, names the question, and keeps the draft', async () => {
  const fields = withAnswers(await questions(second), {
    payment: field => createChoiceAnswer(field, ['组合贷款']),
    downPayment: () => createTextAnswer(''),
    wish: () => createTextAnswer('看江'),
  })
  const before = JSON.stringify(customerAt(second).profile)
  await chen(appDizevDraftTable, { eventRecordId: second, fieldDataList: fields })
  expect(await chen(fetchDizevTableApi, { eventRecordId: second, fieldDataList: fields })).toMatchObject({ code: 'REQUIRED-tag_downPayment' })
  expect(JSON.stringify(customerAt(second).profile)).toBe(before)
  expect((await questions(second)).find(({ fieldId }) => fieldId === 'tag_wish')).toMatchObject({ value: '看江' })
})

it('keeps a cleared answer in the draft, but updates answers that the consultant has not touched', async () => {
  const { eventRecordId } = waiting.find(({ visitId }) => visitOf(visitId)!.recordingIds.length)!
  const { profile } = customerAt(eventRecordId)
  Object.assign(profile, { wish: '', concerns: ['价格', '学区'] })
  const fields = await questions(eventRecordId)
  expect(fields.find(({ fieldId }) => fieldId === 'tag_wish')!.value, 'as the recording tells').toBeTruthy()
  await chen(appDizevDraftTable, { eventRecordId, fieldDataList: withAnswers(fields, { wish: () => createTextAnswer('') }) })
  profile.concerns = ['停车位']
  const now = await questions(eventRecordId)
  expect(['wish', 'concerns'].map(key => now.find(({ fieldId }) => fieldId === `tag_${key}`)!.value)).toEqual(['', '停车位'])
})

it('puts later changes by a colleague into a draft, but not answers that the colleague has saved unchanged', async () => {
  const { dizevId: customerId, profile } = customerAt(third)
  profile.concerns = ['价格', '学区']
  const fields = await questions(third)
  const fieldDataList = withAnswers(fields, { wish: () => createTextAnswer('两房'), concerns: field => createChoiceAnswer(field, ['停车位']) })
  await chen(appDizevDraftTable, { eventRecordId: third, fieldDataList })
  const meeting = await asUser(manager)
  await meeting(editFieldV2Api, { customerId: customerId!, fieldId: 'tag_wish', value: '三房' })
  await meeting(editFieldV2Api, { customerId: customerId!, ...toSave(fields.find(({ fieldId }) => fieldId === 'tag_concerns')!) })
  const now = await questions(third)
  expect(['wish', 'concerns'].map(key => now.find(({ fieldId }) => fieldId === `tag_${key}`)!.value)).toEqual(['三房', '停车位'])
})

it('keeps the draft of one visit when the table of another visit is submitted', async () => {
  const tables = customers.map(customer => assessmentsOf(customer).filter(({ status, messageId }) => !status && messageId === 'm101'))
  const [earlier, latest] = tables.find(({ length }) => length > 1)!.map(({ id }) => id) as [string, string]
  await chen(appDizevDraftTable, { eventRecordId: latest, fieldDataList: withAnswers(await questions(latest), { wish: () => createTextAnswer('看江') }) })
  const fieldDataList = withAnswers(await questions(earlier), {
    wish: () => createTextAnswer('中间楼层'),
    payment: field => createChoiceAnswer(field, ['商业贷款']),
    downPayment: () => createTextAnswer('30'),
  })
  expect(await chen(fetchDizevTableApi, { eventRecordId: earlier, fieldDataList })).toMatchObject({ code: '0' })
  expect((await questions(latest)).find(({ fieldId }) => fieldId === 'tag_wish')!.value).toBe('看江')
})

it('refuses an answer that is not among the options of the question', async () => {
  const unheardOf = { fieldId: 'tag_rooms', value: '九房', valueId: '九房' }
  await expect(chen(editFieldApi, { eventRecordId: second, ...unheardOf })).rejects.toMatchObject({ msg: '答案与选项不符' })
})

it('lets only the consultant submit a table, until the customer is shared for editing', async () => {
  const fieldDataList = withAnswers(await questions(shared), {
    downPayment: () => createTextAnswer('0'),
    payment: field => createChoiceAnswer(field, ['商业贷款']),
  })
  for (const phone of [manager, colleague]) {
    const other = await asUser(phone)
    expect(await other(shareToMeFlag, { eventRecordId: shared })).toBe(false)
    expect(await other(fetchDizevTableApi, { eventRecordId: shared, fieldDataList })).toMatchObject({ msg: '没有编辑该盘客表的权限' })
  }
  grantAccess(collaborationOf(customerAt(shared)), '102', 'EDIT')
  const helper = await asUser(colleague)
  expect(await helper(shareToMeFlag, { eventRecordId: shared })).toBe(true)
  expect(await helper(fetchDizevTableApi, { eventRecordId: shared, fieldDataList })).toMatchObject({ code: '0' })
  expect(customerAt(shared).profile.downPayment).toBe('0')
})

it('marks both tables of a visit as submitted when one of them is submitted', async () => {
  const isForgotten = ({ visit, status, messageId }: Assessment) => !status && messageId === 'm101' && visit.startTime < Date.now() - 7 * DAY
  const { id: forgotten } = assessmentsIn('501').find(isForgotten)!
  const begun = withAnswers(await questions(forgotten), { area: () => createTextAnswer('108') })
  await chen(appDizevDraftTable, { eventRecordId: forgotten, fieldDataList: begun })
  const { fieldDataList = [] } = await chen(getTableApi, { messageId: forgotten })
  const changed = fieldDataList.map(field => field.fieldId === 'tag_rooms' ? { ...field, value: '复式', valueId: '复式' } : field)
  await chen(commitTableApi, { messageId: forgotten, fieldDataList: changed })
  expect((await chen(getDizevCheckTableWithOther, { eventRecordId: forgotten }))).toMatchObject({ status: 1, checkList: [] })
  expect(customerAt(forgotten).profile.rooms).toBe('复式')
  expect(await chen(appDizevDraftTable, { eventRecordId: forgotten, fieldDataList: begun })).toMatchObject({ msg: '该盘客表已提交' })
  expect((await questions(forgotten)).find(({ fieldId }) => fieldId === 'tag_area')!.value, 'begun in one, not submitted in the other').toBe('')
})

it('keeps a table open until it is submitted, even after several days', () => {
  const due = () => assessmentsIn('501').filter(({ status }) => status === 0).length
  const today = due()
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 4 * DAY })
  const later = due()
  vi.useRealTimers()
  expect(later).toBe(today)
})
