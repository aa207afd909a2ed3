import type { Ask } from '../../core/asUser'
import { collaborateViewLog, deleteAllMembersApi, deleteMembersApi, getMembersApi, memoToDo, outVisitScoreCardInfo, postCollaborateConfigApi, postMembersApi, putMembersApi } from '@/api/collaborate'
import { closeMeShare, getCustomerList } from '@/api/customer'
import { deleteFocus } from '@/api/customerCards'
import {
  addComment,
  fetchIgnoreTodoApi,
  fetchMemoApi,
  fetchMemoDetailApi,
  fetchMemoDoneApi,
  postApprovalInitiateApi,
  postFocus,
  postTodo,
  postValid,
  postViewLogApi,
  reWhiteSketchApi,
  settingHiddenField,
  updateCustomerAvatar,
} from '@/api/customerDetail'
import { uploadFiled } from '@/api/file'
import { fetchUpdateDealStatusApi } from '@/api/visit'
import { customerList } from '@/api/visitList'
import { answerApplication } from '../../chat/cards'
import { changes, manager, reads, visit } from '../../core/writes'
import { collaborationOf } from '../collaborations'
import { customerOf } from '../customers'
import { pointsOfVisit } from '../focusPoints'

const customer = customerOf(visit.customerId)!
const tavoId = customer.id
const { id: collaborateId, applications, link } = collaborationOf(customer)
const picture = async (ask: Ask) => (await ask(uploadFiled, { file: new File(['x'], 'a.png') })).id

const openLink = { id: collaborateId, linkSwitch: 1, linkVisibility: 2, linkExpire: 7 }
const invitation = { collaborateId, comment: '', members: [{ userId: '103', authority: 'VIEW' as const }] }
async function newMember(ask: Ask): Promise<string> {
  await ask(postMembersApi, invitation)
  return (await ask(getMembersApi, { collaborateId }))[0]!.id
}

export default [
  changes(postFocus, { tavoId, follow: !customer.followers.includes('101') }),
  changes(postValid, { tavoId, valid: !customer.valid }),
  changes(postTodo, { todoId: `${tavoId}-1` }),
  changes(fetchIgnoreTodoApi, { todoId: `${tavoId}-2` }),
  changes(updateCustomerAvatar, async ask => ({ avatar: await picture(ask), trace: 'customer-center' as const, customerId: tavoId as never })),
  changes(addComment, { tavoId, comments: '周末再来' }),
  changes(fetchMemoApi, { tavoId, memo: '带合同', reminderTime: '' }),
  changes(fetchMemoDoneApi, async (ask) => {
    await ask(fetchMemoApi, { tavoId, memo: '带户型图', reminderTime: '' })
    return { id: (await ask(fetchMemoDetailApi, { tavoId })).data!.id } as never
  }),
  changes(settingHiddenField, { id: `${tavoId}-name`, hasShow: 0 }),
  changes(deleteFocus, { id: pointsOfVisit(visit, 'focus')[0]!.id, reason: '' }),
  changes(fetchUpdateDealStatusApi, { customerId: visit.customerId, dealStatus: 3 }, { by: manager }),
  changes(postApprovalInitiateApi, { collaborateId, authority: 'VIEW' }, { open: 'project' }),
  changes(answerApplication, () => {
    applications.push({ id: 'asked', userId: '102', authority: 'VIEW', state: 'waiting' })
    return { applicationId: 'asked', agree: false }
  }),
  changes(postCollaborateConfigApi, { ...openLink, linkVisibility: 1 }),
  changes(collaborateViewLog, async (ask) => {
    await ask(postCollaborateConfigApi, openLink)
    return { collaborateId, userType: 1 as const, linkToken: link.token, userKey: 'a phone' }
  }, { open: 'public' }),
  changes(postMembersApi, invitation),
  changes(putMembersApi, async ask => ({ id: await newMember(ask), authority: 'EDIT' as const })),
  changes(deleteMembersApi, async ask => ({ id: await newMember(ask) })),
  changes(deleteAllMembersApi, async (ask) => {
    await newMember(ask)
    return { collaborateId }
  }),
  changes(closeMeShare, { type: 1 }, { open: 'anyone' }),
]

export const reading = reads(getCustomerList, customerList, reWhiteSketchApi, postViewLogApi, outVisitScoreCardInfo, memoToDo)
