import type { LinkData, ShareConfig } from '@/api/collaborate'
import type { TavoId } from '@/api/customerDetail'
import { beforeEach, expect, it } from 'vitest'
import {
  collaborateViewLog,
  deleteMembersApi,
  getCollaborateConfigApi,
  getCollaborateLinkApi,
  getMembersApi,
  getOutCusInfoApi,
  memoToDo,
  outCommentList,
  outCusVisitInfo,
  outFocusList,
  outPointList,
  outRiskList,
  outSellingPointReach,
  outSellingPointReachRecord,
  outValidateLink,
  outVisitScoreCardInfo,
  outVisitScoreFindConfig,
  postCollaborateConfigApi,
  postMembersApi,
  putMembersApi,
  viewLogList,
} from '@/api/collaborate'
import { cusVisitInfo, getUserAuthorityApi, postApprovalInitiateApi, postFocus, postViewLogApi } from '@/api/customerDetail'
import { appShareCasePage, shareCaseSave, shareCaseUser } from '@/api/voiceShare'
import { DAY } from '@/utils/date'
import { answerApplication } from '../chat/cards'
import { cardsFor } from '../chat/notify'
import { asUser } from '../core/asUser'
import { collaborationOf } from '../customers/collaborations'
import { customers } from '../customers/customers'
import { visits } from '../visits/visits'

const [chen, zhou, luo, manager] = [await asUser('13600002085'), await asUser('13600002102'), await asUser('13600002106'), await asUser('13600002104')]
const outsider = await asUser()

const ownBook = customers
  .filter(({ consultantId, estateId }) => consultantId === '101' && estateId === '501')
  .filter(({ dizevId, zeVovozId, valid }) => dizevId && zeVovozId && valid)
const [customer, other] = ownBook.filter(customer => !collaborationOf(customer).members.length) as [typeof ownBook[0], typeof ownBook[0]]
const { id: tavoId } = customer
const { id: collaborateId, link } = collaborationOf(customer)

function refusal(request: Promise<unknown>): Promise<string> {
  return request.then(
    reply => (reply as { msg?: string } | null)?.msg || 'answered',
    ({ msg }) => msg,
  )
}
const open = { id: collaborateId, linkSwitch: 1, linkVisibility: 2, linkExpire: 7 } as const
const set = (change: Partial<ShareConfig>) => chen(postCollaborateConfigApi, { ...open, ...change })

/** The requests by which the page of a shared link loads a customer's details, all with one token. */
function questions(token: string, { dizevId = '', zeVovozId = '', ...about } = customer) {
  const project = { tenantId: '301', estateId: about.estateId }
  return [
    outsider(outCusVisitInfo, { token, collaborateId: collaborationOf(about as typeof customer).id }),
    outsider(outCommentList, { token, collaborateId: collaborationOf(about as typeof customer).id }),
    outsider(outFocusList, { ...project, token, customerId: dizevId }),
    outsider(outPointList, { ...project, token, customerId: dizevId }),
    outsider(outRiskList, { ...project, token, customerId: zeVovozId }),
    outsider(outSellingPointReach, { ...project, token, customerId: zeVovozId, excludeFirstVisit: false }),
    outsider(outSellingPointReachRecord, { token, customerId: zeVovozId }),
    outsider(outVisitScoreFindConfig, { token, customerId: zeVovozId }),
    outsider(outVisitScoreCardInfo, { token, customerId: zeVovozId, visitId: '' }),
    outsider(memoToDo, { linkData: { token, tavoId: about.id } }),
  ]
}
const outcomes = async (requests: Promise<unknown>[]) => [...new Set(await Promise.all(requests.map(refusal)))]

beforeEach(() => set({}))

it('shows outsiders only the customer whose link they have', async () => {
  expect(await outcomes(questions(link.token))).toEqual(['answered'])
  expect(await outcomes(questions(link.token, other))).toEqual(['暂无权限'])
  expect(await outcomes(questions(''))).toEqual(['链接已失效'])
  expect(await outcomes(questions(collaborationOf(other).link.token, other))).toEqual(['链接已失效'])
  const { todoList } = await outsider(outCusVisitInfo, { token: link.token, collaborateId })
  expect(todoList.filter(({ linkCode }) => linkCode === 'memo_reminder')).toEqual([])
})

const narrow: [string, () => unknown, Partial<LinkData>, string, string][] = [
  ['that is only for the project', () => set({ linkVisibility: 1 }), { status: 'valid', visibility: 1 }, '暂无权限', 'answered'],
  ['that is only for members', () => set({ linkVisibility: 0 }), { status: 'valid', visibility: 0 }, '暂无权限', 'answered'],
  ['that has expired', () => void (link.since -= 8 * DAY), { status: 'expired' }, '链接已失效', '链接已失效'],
  ['that was closed', () => set({ linkSwitch: 0 }), { status: 'invalid' }, '链接已失效', '链接已失效'],
]
it.each(narrow)('hides the customer details from outsiders with a link %s', async (_, change, status, details, summary) => {
  await change()
  expect(await outsider(outValidateLink, { token: link.token })).toMatchObject(status)
  expect(await outcomes(questions(link.token))).toEqual([details])
  expect(await refusal(outsider(getOutCusInfoApi, { token: link.token, collaborateId }))).toBe(summary)
})

it('keeps an old link closed when the customer is shared again with a new link', async () => {
  const { token } = link
  await set({ linkSwitch: 0 })
  expect(await chen(getCollaborateConfigApi, { sourceId: '', tavoId })).toMatchObject({ linkVisibility: null })
  await set({})
  expect((await outsider(outValidateLink, { token })).status).toBe('invalid')
  expect(await chen(getCollaborateLinkApi, { collaborateId })).toContain(link.token)
  expect(await outcomes(questions(link.token))).toEqual(['answered'])
})

it('gives a colleague the access that the consultant chose, until the consultant removes it', async () => {
  await set({ linkSwitch: 0 })
  const right = async () => (await luo(getUserAuthorityApi, { tavoId, sourceType: 'LIST' })).data.authority
  const follows = () => refusal(luo(postFocus, { tavoId: tavoId as TavoId, follow: true }))
  expect(await right()).toBe('NONE')

  await chen(postMembersApi, { collaborateId, comment: '周末一起接待', members: [{ userId: '106', authority: 'VIEW' as const }] })
  expect([await right(), await follows()]).toEqual(['VIEW', '没有编辑该客户的权限'])
  const { id } = (await chen(getMembersApi, { collaborateId }))[0]!
  await chen(putMembersApi, { id, authority: 'EDIT' as const })
  expect([await right(), await follows()]).toEqual(['EDIT', 'answered'])

  // Colleagues who may edit the customer, and managers of the project, can't give access to others.
  for (const colleague of [luo, manager]) {
    expect(await refusal(colleague(getCollaborateConfigApi, { sourceId: '', tavoId }))).toBe('只有归属销售可以分享客户')
    expect(await refusal(colleague(postMembersApi, { collaborateId, comment: '', members: [{ userId: '107', authority: 'EDIT' as const }] }))).toBe('只有归属销售可以分享客户')
  }

  await chen(deleteMembersApi, { id })
  expect([await right(), await refusal(luo(cusVisitInfo, { tavoId }))]).toEqual(['NONE', '暂无权限'])
})

it('lets a consultant answer an access request while signed in to another company', async () => {
  await luo(postApprovalInitiateApi, { collaborateId, authority: 'VIEW' })
  const { id: applicationId } = collaborationOf(customer).applications.at(-1)!
  const elsewhere = await asUser('13600002085', '504')
  expect(await refusal(elsewhere(answerApplication, { applicationId, agree: true }))).toBe('answered')
  await chen(deleteMembersApi, { id: collaborationOf(customer).members.at(-1)!.id })
})

it('closes the access request of a colleague when the consultant invites them', async () => {
  await luo(postApprovalInitiateApi, { collaborateId, authority: 'VIEW' })
  const { id: applicationId } = collaborationOf(customer).applications.at(-1)!
  await chen(postMembersApi, { collaborateId, comment: '', members: [{ userId: '106', authority: 'EDIT' as const }] })
  expect(await refusal(chen(answerApplication, { applicationId, agree: true }))).toBe('该申请已处理')
  const [member] = await chen(getMembersApi, { collaborateId })
  expect(member!.authority).toBe('EDIT')
  await chen(deleteMembersApi, { id: member!.id })
})

it('counts the views of a shared customer, and names the colleagues who viewed it', async () => {
  for (const userKey of ['a phone', 'a phone', 'another'])
    await outsider(collaborateViewLog, { collaborateId, userType: 1 as const, linkToken: link.token, userKey })
  await zhou(postViewLogApi, { collaborateId, userType: 0 as const, userKey: '101' })
  expect(await chen(viewLogList, { collaborateId })).toMatchObject({ innerMembers: [{ userName: '周启航', count: 1 }], outMembers: [{ count: 2 }, { count: 1 }] })
  expect((await chen(viewLogList, { collaborateId, userType: 0 })).outMembers).toEqual([])
})

it('adds a share opened from a poster to the received shares as read, without a notice', async () => {
  const { recordingIds: [audioId] } = visits.find(({ userId, estateId, recordingIds }) => userId === '101' && estateId === '501' && recordingIds.length)!
  const caseShareRecordId = await chen(shareCaseSave, { audioId: audioId!, remark: '', beginTime: 0, endTime: 9000 })
  const told = () => cardsFor('106').length
  const before = told()
  await luo(shareCaseUser, { caseShareRecordId, toUserIds: ['106'] })
  expect((await luo(appShareCasePage, { type: 2, page: 1, size: 1 })).content).toMatchObject([{ caseShareRecordId, hasRead: true }])
  expect(told()).toBe(before)
})
