import type { Customer } from '../customers/customers'
import type { Envelope } from '@/api/endpoint'
import { describe, expect, it } from 'vitest'
import { rhetoricCardStat } from '@/api/analytics'
import { analysisCheck, detailApi, nlpMark, speechDetail } from '@/api/audio'
import { bindVisitApi } from '@/api/binding'
import { getStaffTree, searchUser } from '@/api/contacts'
import { getCustomerList } from '@/api/customer'
import { visitScoreCardReset } from '@/api/customerCards'
import {
  addComment,
  cusVisitInfo,
  fetchIgnoreTodoApi,
  fetchMemoApi,
  getUserAuthorityApi,
  postApprovalInitiateApi,
  postFocus,
  postTodo,
  postValid,
  settingHiddenField,
} from '@/api/customerDetail'
import { customerInfo } from '@/api/customerFile'
import { succeeded } from '@/api/endpoint'
import { getEssayListApi } from '@/api/essay'
import { permission } from '@/api/organization'
import { editAudioApi } from '@/api/recording'
import { listApi } from '@/api/recordingList'
import { standardRhetoricAddContext } from '@/api/rhetoric'
import { switchProject } from '@/api/saas'
import { audioBindGroupApi, fetchVisitBindAudiosApi, fetchVisitDetailApi, visitDetailInfo } from '@/api/visit'
import { customerList, fetchNoSpecialVisitPageApi, visitList } from '@/api/visitList'
import { fetchAddVisitApi, fetchVisitAddNext } from '@/api/visitOrder'
import { shareCaseInfo } from '@/api/voiceShare'
import { DAY } from '@/utils/date'
import { personByPhone } from '../account/people'
import { accIdOf, areColleagues } from '../chat/accounts'
import { answerApplication } from '../chat/cards'
import { cardsFor } from '../chat/notify'
import { collaborationOf, isShared } from '../customers/collaborations'
import { customerOf, customers } from '../customers/customers'
import { todosOf } from '../customers/customerTodos'
import { hits } from '../models/models'
import { recordings } from '../recordings/recordings'
import { scriptsOf } from '../scripts/scriptCentre'
import { shares } from '../sharing/shares'
import { visitOf, visits } from '../visits/visits'
import { asUser } from './asUser'
import { formatTimestamp } from './texts'

const [chen, zhou] = ['13600002085', '13600002102']
const [shen, luo, han, left] = ['13600002105', '13600002106', '13600002107', '13600002113']
const [manager, clerk, jiang] = ['13600002104', '13600002114', '13600002111']

const all = { page: 1, size: 1000 }
const first = { page: 1, size: 15 }
const idOf = (phone: string) => personByPhone(phone)!.id
function customerOfConsultant(phone: string): Customer {
  const ownCustomers = customers.filter(({ consultantId, estateId, valid }) => consultantId === idOf(phone) && estateId === '501' && valid)
  return ownCustomers.find(customer => todosOf(customer).length && !isShared(customer))!
}

/** Some endpoints reject when refused, others return the server's answer. A server error (500) is no refusal. */
async function isRefused(request: Promise<unknown>): Promise<boolean> {
  const reply = await request.catch(refusal => refusal) as Partial<Envelope> | null
  return reply?.data === null && !succeeded(reply) && reply.code !== '500'
}

it.each([[chen, '501'], [shen, '501'], [manager, '501'], [jiang, '504']])('lets user %s open every entry in the lists of project %s', async (phone, project) => {
  const me = await asUser(phone, project)
  for (const groupId of ['1', '2', '3', '4', '5', '6']) {
    for (const { id } of (await me(getCustomerList, { ...first, groupId })).content!)
      expect(await me(cusVisitInfo, { tavoId: id })).toHaveProperty('cusName')
  }
  const [heard, received] = [(await me(listApi, first)).content!, (await me(visitList, first)).content!]
  expect(Math.min(heard.length, received.length)).toBeGreaterThan(0)
  for (const { id } of heard)
    expect(await me(detailApi, { id })).toMatchObject({ id })
  const files = (await me(customerList, first)).content!
  expect(files.length).toBeGreaterThan(0)
  for (const { id, visitCount } of files)
    expect((await me(customerInfo, { id })).visitInfos).toHaveLength(visitCount)
  for (const { visit: { id } } of received)
    expect((await me(fetchVisitDetailApi, { id })).data.visit.id).toBe(id)
})

type Write = (me: Awaited<ReturnType<typeof asUser>>, customer: Customer) => Promise<unknown>
const writes: [string, Write][] = [
  ['follow the customer', (me, { id }) => me(postFocus, { tavoId: id, follow: true })],
  ['mark the customer as invalid', (me, { id }) => me(postValid, { tavoId: id, valid: false })],
  ['write the memo', (me, { id }) => me(fetchMemoApi, { tavoId: id, memo: 'x', reminderTime: '' })],
  ['add a comment', (me, { id }) => me(addComment, { tavoId: id, comments: 'x' })],
  ['complete a reminder', (me, customer) => me(postTodo, { todoId: todosOf(customer)[0]!.id })],
  ['ignore a reminder', (me, customer) => me(fetchIgnoreTodoApi, { todoId: todosOf(customer)[0]!.id })],
  ['hide a field', (me, { id }) => me(settingHiddenField, { id: `${id}-name`, hasShow: 0 })],
  ['change the score', (me, { id }) => me(visitScoreCardReset, { customerId: id, score: '7', hasReset: 0, visitId: '', visitTimes: -1, visitTime: '', visitSpecial: false, audioCount: 0, hasVideo: false, audioIds: [] })],
]

describe('a customer of a colleague in the same team', () => {
  it.each(writes)('is read-only: the user cannot %s', async (_, write) => {
    const [me, customer] = [await asUser(chen), customerOfConsultant(zhou)]
    expect(await me(cusVisitInfo, { tavoId: customer.id })).toMatchObject({ isFocusBtn: false, isValidBtn: false })
    expect(await isRefused(write(me, customer))).toBe(true)
  })

  it('can be edited after the consultant has accepted the request in the chat', async () => {
    const [me, owner, stranger] = [await asUser(chen), await asUser(zhou), await asUser(shen)]
    const customer = customerOfConsultant(zhou)
    const { collaborateId = '' } = (await me(getUserAuthorityApi, { tavoId: customer.id, sourceType: 'LIST' })).data
    await me(postApprovalInitiateApi, { collaborateId, authority: 'EDIT' as const })
    const [, agree] = cardsFor(idOf(zhou)).at(-1).footer
    expect(await isRefused(stranger(answerApplication, agree.target.p))).toBe(true)
    await owner(answerApplication, agree.target.p)
    expect((await me(getUserAuthorityApi, { tavoId: customer.id, sourceType: 'LIST' })).data.authority).toBe('EDIT')
    expect((await me(getCustomerList, { ...all, groupId: '6' })).content!.map(({ id }) => id)).toContain(customer.id)
    expect((await me(getCustomerList, { ...all, key: customer.name })).content!.map(({ id }) => id)).toContain(customer.id)
  })
})

it('hides customers from users without access, even with an invented or expired link', async () => {
  const { id } = customerOfConsultant(shen)
  for (const me of [await asUser(chen), await asUser(jiang, '504'), await asUser(clerk)])
    expect([await isRefused(me(cusVisitInfo, { tavoId: id, token: 'invented' })), await isRefused(me(customerInfo, { id })), (await me(fetchNoSpecialVisitPageApi, { cusId: id, page: 1, size: 10 })).total]).toEqual([true, true, 0])
  const { link } = collaborationOf(customerOf(id)!)
  Object.assign(link, { on: true, visibility: 1, days: 7, since: Date.now() })
  const me = await asUser(chen)
  await me(cusVisitInfo, { tavoId: id, token: link.token })
  expect((await me(getUserAuthorityApi, { tavoId: id, sourceType: 'LIST' })).data.authority).toBe('VIEW')
  link.since -= 8 * DAY
  expect(await isRefused(me(cusVisitInfo, { tavoId: id }))).toBe(true)
})

it('lets users who may only view a customer play passages, but not the whole recording', async () => {
  const { id: audioId } = recordings.find(({ id, userId }) => userId === idOf(left) && hits.some(({ audioId }) => audioId === id))!
  const hit = hits.find(hit => hit.audioId === audioId)!
  const passages = { audioIds: [audioId], speechIdList: [hit.speechId] }
  const answers = async (phone: string, project?: string) => {
    const me = await asUser(phone, project)
    return [
      !await isRefused(me(detailApi, { id: audioId })),
      (await me(speechDetail, passages)).length > 0,
      !await isRefused(me(nlpMark, { hitId: hit.hitId, modelId: hit.modelId, feedback: 1, illustrate: '' })),
      !await isRefused(me(editAudioApi, { id: audioId, hasValid: 1, invalidReason: '' })),
      !await isRefused(me(analysisCheck, { id: hit.hitId, modelId: hit.modelId, checkStatus: 1 })),
    ]
  }
  expect(await answers(manager)).toEqual([true, true, true, true, true])
  // The manager's feedback on a passage isn't shown to other users.
  const [heard] = await (await asUser(shen))(speechDetail, { hitIdList: [hit.hitId] })
  expect(heard!.hitItemList!.map(({ feedback }) => feedback)).toEqual([0])
  expect(await answers(shen)).toEqual([true, true, false, false, false])
  expect(await answers(luo)).toEqual([false, true, false, false, false])
  expect(await answers(chen)).toEqual([false, false, false, false, false])
  expect(await answers(jiang, '504')).toEqual([false, false, false, false, false])
})

it('binds a recording to the user\'s visit without removing it from the visit of a colleague', async () => {
  const [me, leads] = [await asUser(chen), await asUser(manager)]
  const visitOfUser = (phone: string) => visits.find(({ userId, estateId, assistantIds }) => userId === idOf(phone) && estateId === '501' && !assistantIds.length)!
  const [ownVisit, otherVisit] = [visitOfUser(chen), visitOfUser(zhou)]
  const { id: audioId } = recordings.find(({ userId, estateId }) => userId === idOf(chen) && estateId === '501')!
  await leads(bindVisitApi, { visitIds: [otherVisit.id], audioId, rebind: false })
  const visitIds = [ownVisit.id, otherVisit.id]
  expect((await me(visitDetailInfo, visitIds)).data.map(({ customerInfoVO }) => customerInfoVO?.visitId)).toEqual([ownVisit.id])
  await me(bindVisitApi, { visitIds, audioId, rebind: true })
  await me(bindVisitApi, { visitIds: [ownVisit.id], audioId, rebind: true })
  expect([ownVisit, otherVisit].map(({ recordingIds }) => recordingIds.filter(id => id === audioId))).toEqual([[audioId], [audioId]])
})

it('does not mix the data of two companies, and accepts a visit order without helpers, or with one who has left', async () => {
  const [me, other] = [await asUser(chen), await asUser(jiang, '504')]
  const order = { phone: '13911112222', name: '新客户', userId: idOf(chen), visitTime: '2026-01-05 10:00:00' } as Parameters<typeof fetchAddVisitApi>[0]
  expect(await isRefused(me(fetchAddVisitApi, { ...order, minorUserIds: ['999'] }))).toBe(true)
  expect(await isRefused(me(fetchAddVisitApi, { ...order, minorUserIds: [idOf(left)] }))).toBe(false)
  const visitId = await me(fetchAddVisitApi, order)
  expect((await me(fetchVisitDetailApi, { id: visitId })).data.visit.minorSaleUsers).toEqual([])
  const { data: groups } = await other(audioBindGroupApi, recordings.map(({ id }) => id))
  const bound = groups.flatMap(({ customerInfoVOList = [] }) => customerInfoVOList)
  expect(bound.every(({ visitId }) => visitOf(visitId)!.estateId === '504')).toBe(true)

  const noDigits = { isFullPhone: false, phone: '', phonePrefix: '', phoneSuffix: '', visitTime: order.visitTime }
  expect(await isRefused(me(fetchVisitAddNext, noDigits as never))).toBe(true)

  const sales = await asUser('13600002108')
  const abroad = visits.find(({ estateId }) => estateId === '504')!
  const score = { customerId: customerOfConsultant(chen).id, visitId: abroad.id, score: '7', hasReset: 0 } as Parameters<typeof visitScoreCardReset>[0]
  expect(await isRefused(sales(visitScoreCardReset, score))).toBe(true)
})

it('assigns a customer to another consultant only for the day of that consultant\'s reception', async () => {
  const [me, desk] = [await asUser(chen), await asUser(clerk)]
  const { id: customerId, phone, name } = customerOfConsultant(chen)
  const order = { customerId, phone, name, userId: idOf(luo), visitTime: formatTimestamp(Date.now()) }
  const visitId = await desk(fetchAddVisitApi, order as Parameters<typeof fetchAddVisitApi>[0])
  const [way] = cardsFor(idOf(luo)).at(-1).footer
  expect(way.target.p).toEqual({ id: visitId })
  const consultantOn = async (visitTime: string) => {
    const request = { isFullPhone: true, phone, phonePrefix: phone.slice(0, 3), phoneSuffix: phone.slice(-4), visitTime }
    return (await me(fetchVisitAddNext, request as Parameters<typeof fetchVisitAddNext>[0]))!.preciseCustomer!.user!.id
  }
  expect(await consultantOn(order.visitTime)).toBe(idOf(luo))
  expect(await consultantOn(formatTimestamp(Date.now() + DAY))).toBe(idOf(chen))
})

it('refuses invalid data that would break the lists for all users', async () => {
  const [me, leads] = [await asUser(chen), await asUser(manager)]
  const order = { phone: '13911113333', name: '新客户', userId: idOf(chen), visitTime: '2026-01-05 10:00:00', minorUserIds: [] }
  const script = scriptsOf('501')[0]!
  const { id: visitId } = visits.find(({ userId, estateId, recordingIds }) => userId === idOf(chen) && estateId === '501' && recordingIds.length)!
  const spoiled = [
    me(fetchAddVisitApi, { ...order, phone: 13911113333 as never }),
    me(fetchAddVisitApi, { ...order, name: undefined as never }),
    me(fetchAddVisitApi, { ...order, visitCount: { toString: 1 } as never }),
    me(fetchAddVisitApi, { ...order, name: undefined as never, customerId: 'nobody' }),
    me(standardRhetoricAddContext, { infoId: script.id, titleId: script.titles[0]!.children![0]!.id, rhetoricContext: null as never }),
  ]
  expect((await Promise.allSettled(spoiled)).map(({ status }) => status)).toEqual(spoiled.map(() => 'rejected'))
  await me(fetchVisitBindAudiosApi, { visitId, audioIds: [], modelIds: ['no model'] })

  expect((await leads(getCustomerList, { ...all, key: '1' })).content!.length).toBeGreaterThan(0)
  expect((await leads(visitList, all)).content!.length).toBeGreaterThan(0)
  expect(await leads(rhetoricCardStat, {} as never)).toHaveProperty('wordCount')
  expect(succeeded(await leads(fetchVisitDetailApi, { id: visitId }))).toBe(true)
})

it('hides company data from disabled users, and does not let them write to colleagues', async () => {
  const me = await asUser(left)
  expect((await me(searchUser, { key: '1' })).users).toEqual([])
  expect((await me(getEssayListApi, { ...all } as never)).content).toEqual([])
  for (const refused of [me(getStaffTree, { principal: 1 }), me(shareCaseInfo, { caseShareRecordId: shares[0]!.id })])
    expect(await isRefused(refused)).toBe(true)
  expect([left, chen].map(phone => areColleagues(accIdOf(idOf(phone)), accIdOf(idOf(zhou))))).toEqual([false, true])
})

it('gives disabled users no access to projects, and the front desk no access to customers', async () => {
  const disabled = await asUser('13600002192')
  expect(await isRefused(disabled(switchProject, { projectId: '501' }))).toBe(true)
  expect((await disabled(permission)).data).not.toContain('app:av:cus')
  const desk = await asUser(clerk)
  expect((await desk(permission)).data).toContain('app:av:console')
  expect((await desk(getCustomerList, all)).content).toEqual([])
})

it('hides the customers of a project from a consultant who has left the project', async () => {
  const me = await asUser(han)
  const counts = () => Promise.all(['1', '6'].map(async groupId => (await me(getCustomerList, { ...all, groupId })).content!.length))
  const { phone } = customerOfConsultant(chen)
  const typed = { isFullPhone: true, phone, phonePrefix: '', phoneSuffix: phone.slice(-4), visitTime: '2026-01-05 10:00:00' }
  const matchType = async () => (await me(fetchVisitAddNext, typed as Parameters<typeof fetchVisitAddNext>[0]))!.matchType
  expect(Math.min(...await counts(), await matchType())).toBeGreaterThan(0)
  personByPhone(han)!.posts[0]!.estates = []
  expect([...await counts(), await matchType()]).toEqual([0, 0, 0])
})
