import type { Me } from '../../account/sessions'
import type { Customer } from '../customers'
import type { CustomerRecord, VisitTime } from '@/api/customerDetail'
import { memoToDo, outCusVisitInfo } from '@/api/collaborate'
import {
  cusVisitInfo,
  fetchCusAudiosApi,
  fetchIgnoreTodoApi,
  fetchSnapshotListApi,
  getConsultantInfoApi,
  getSegmentAudio,
  getTimeVisit,
  getTodoList,
  getUserAuthorityApi,
  outCorvaneQueryCus,
  postApprovalInitiateApi,
  postFocus,
  postTodo,
  postValid,
  postViewLogApi,
  reWhiteSketchApi,
  settingCopyTag,
  settingHiddenField,
  tagSnapshot,
  updateCustomerAvatar,
  whiteSketchApi,
} from '@/api/customerDetail'
import { authorityEnum } from '@/utils/labels/customer'
import { findAssignment, personOf } from '../../account/people'
import { answerApplication, card, openButton, requestButton, rows } from '../../chat/cards'
import { notify } from '../../chat/notify'
import { uploads, uploadUrl } from '../../core/files'
import { answer, answerAnyone, newId, refuse } from '../../core/http'
import { pageOf, parsePaging } from '../../core/paging'
import { formatTimestamp, maskedPhone } from '../../core/texts'
import { changesOf, descriptionOf, hiddenFields, portraitOf, sketchOf } from '../../portrait/portrait'
import { segmentsOf } from '../../recordings/segments'
import { isRecorded, minutesOf } from '../../visits/visits'
import { addView, collaborationBy, collaborationOf, collaborationOfApplication, grantAccess } from '../collaborations'
import { authorityOver, customerFor, customerForToken, customerToEdit, joinByLink, mayEditCustomer, maySeeCustomer } from '../customerAccess'
import { latestEventTime, serviceScore, visitStage } from '../customerFacts'
import { customerOf } from '../customers'
import { closedTodos, todosOf } from '../customerTodos'
import { recordingIdsBy, visitsBy, visitStatusOf } from '../customerVisits'
import { sourcesOf } from '../fieldSources'

function idsOf({ dizevId, zeVovozId, thirdId }: Customer) {
  const ids = { dizev: dizevId, zevovoz: zeVovozId, third: thirdId }
  return Object.entries(ids).flatMap(([trace, bid]) => bid ? [{ trace, bid }] : [])
}

/** Finds the customer. Users who come by a shared link send its `token`: see `joinByLink`. */
function joinLinkedCustomer(me: Me, id: string, token?: string): Customer | undefined {
  const customer = customerOf(id)
  if (customer)
    joinByLink(me, customer, token)
  return customer
}

/** Without `me`, the record is for people without a login. It leaves out the reminder of the consultant's memo. */
function recordOf(customer: Customer, me?: Me): CustomerRecord {
  const isEditable = Boolean(me && mayEditCustomer(me, customer))
  const todos = todosOf(customer, me).filter(({ linkCode }) => me || linkCode !== 'memo_reminder')
  const latest = latestEventTime(customer)
  return {
    mappingList: idsOf(customer),
    avatar: customer.avatar,
    cusName: customer.name,
    cusPhone: maskedPhone(customer.phone),
    gender: customer.gender,
    consultantName: personOf(customer.consultantId)!.name,
    visitStatus: visitStage(customer),
    visitTime: latest ? formatTimestamp(latest).slice(0, -3) : '',
    dealStatus: customer.deal,
    serviceScore: serviceScore(customer),
    intentLevel: customer.intent,
    intentLevelStatus: Number(customer.intent !== customer.aiIntent),
    focus: Number(customer.followers.includes(me?.userId ?? '')),
    valid: Number(customer.valid),
    isFocusBtn: isEditable,
    isValidBtn: isEditable,
    todoList: todos.slice(0, 2),
    todoCount: todos.length,
    tagClassList: portraitOf(customer),
  }
}

answer(cusVisitInfo, ({ tavoId, token }, me) => {
  joinLinkedCustomer(me, tavoId, token)
  return recordOf(customerFor(me, tavoId), me)
})
answerAnyone(outCusVisitInfo, ({ collaborateId, token }) => {
  const { customerId } = collaborationBy(collaborateId) ?? refuse('暂无权限')
  return recordOf(customerForToken(token, customerId))
})

function timesOf(customer: Customer): VisitTime[] {
  return visitsBy(customer).reverse().map(visit => ({
    id: visit.id,
    visitStartTime: formatTimestamp(visit.startTime).slice(0, -3),
    visitCount: visitStatusOf(visit.order),
    specialVisit: Number(Boolean(visit.special)),
    duration: isRecorded(visit) ? `${minutesOf(visit)}分钟` : '',
    specialReason: visit.special?.specialReason ?? '',
  }))
}
answer(getTimeVisit, ({ tavoId }, me) => timesOf(customerFor(me, tavoId)))
answerAnyone(memoToDo, ({ linkData: { token, tavoId } }) => timesOf(customerForToken(token, tavoId)))

/** The path begins with `/out`, but the request needs a login and the right to see the customer. */
answer(outCorvaneQueryCus, ({ oppId }, me) => `c${customerFor(me, oppId).id}`)

answer(updateCustomerAvatar, ({ customerId, avatar }, me) => {
  customerToEdit(me, customerId).avatar = uploads.has(avatar) ? { url: uploadUrl(avatar) } : refuse('图片不存在')
  return null
})

answer(fetchSnapshotListApi, ({ tavoId, ...paging }, me) => pageOf(changesOf(customerFor(me, tavoId)), parsePaging(paging)))

answer(fetchCusAudiosApi, ({ cusId }, me) => recordingIdsBy(customerFor(me, cusId)).map(id => ({ id })))

answer(getSegmentAudio, ({ id }, me) => segmentsOf(customerFor(me, id)).map(url => ({ fileUrl: { url } })))
answer(tagSnapshot, ({ tavoId, fieldId }, me) => sourcesOf(customerFor(me, tavoId), fieldId))

answer(postFocus, ({ tavoId, follow }, me) => {
  const customer = customerToEdit(me, tavoId)
  customer.followers = [...customer.followers.filter(id => id !== me.userId), ...follow ? [me.userId] : []]
  return null
})
answer(postValid, ({ tavoId, valid }, me) => {
  customerToEdit(me, tavoId).valid = valid
  return null
})

const customerIdOf = (id: string) => id.split('-')[0]!
function closeTodo(me: Me, todoId: string, how: 'done' | 'ignored') {
  customerToEdit(me, customerIdOf(todoId))
  closedTodos.set(`${me.userId} ${todoId}`, how)
  return null
}
answer(getTodoList, ({ tavoId }, me) => todosOf(customerFor(me, tavoId), me))
answer(postTodo, ({ todoId }, me) => closeTodo(me, todoId, 'done'))
answer(fetchIgnoreTodoApi, ({ todoId }, me) => closeTodo(me, todoId, 'ignored'))

// ── Description ─────────────────────────────────────────────────────────────

answer(settingCopyTag, ({ tavoId }, me) => descriptionOf(customerFor(me, tavoId)))
answer(settingHiddenField, ({ id, hasShow }, me) => {
  customerToEdit(me, customerIdOf(id))
  if (Number(hasShow))
    hiddenFields.delete(id)
  else
    hiddenFields.add(id)
  return null
})
answer(whiteSketchApi, ({ tavoId }, me) => ({ sketch: sketchOf(customerFor(me, tavoId)) }))
answer(reWhiteSketchApi, ({ tavoId }, me) => sketchOf(customerToEdit(me, tavoId)))

// ── Rights ──────────────────────────────────────────────────────────────────

answer(getUserAuthorityApi, ({ tavoId, linkToken }, me) => {
  const customer = joinLinkedCustomer(me, tavoId, linkToken)
  return customer ? { authority: authorityOver(me, customer), collaborateId: collaborationOf(customer).id } : { authority: 'NONE' as const }
})
answer(getConsultantInfoApi, ({ tavoId }, me) => {
  const customer = customerOf(tavoId)
  // Users who may not see the customer need this name, to know whom to ask for access.
  const { id, name } = customer && findAssignment(me.post, customer.estateId) ? personOf(customer.consultantId)! : refuse('该客户不存在')
  return { id, name }
})
answer(postViewLogApi, ({ collaborateId }, me) => {
  const collaboration = collaborationBy(collaborateId)
  const customer = collaboration && customerOf(collaboration.customerId)!
  if (customer && customer.consultantId !== me.userId && maySeeCustomer(me, customer))
    addView(collaboration.views.inside, me.userId)
  return null
})

/** The consultant receives the application as a chat message, and answers it there. */
answer(postApprovalInitiateApi, ({ collaborateId, authority, comment }, me) => {
  const { applications, customerId } = collaborationBy(collaborateId) ?? refuse('该客户不存在')
  const customer = customerOf(customerId)!
  if (!findAssignment(me.post, customer.estateId))
    refuse('没有进入该项目的权限')
  if (applications.some(({ userId, state }) => userId === me.userId && state === 'waiting'))
    refuse('您的申请正在审批中')
  const application = { id: newId(), userId: me.userId, authority, state: 'waiting' as const }
  applications.push(application)
  const buttons = [false, true].map(agree => requestButton(agree ? '同意' : '拒绝', answerApplication, { applicationId: application.id, agree }))
  const facts = { 申请人: me.person.name, 客户: customer.name, 申请权限: authorityEnum[authority], ...comment && { 备注: comment.slice(0, 100) } }
  notify([personOf(customer.consultantId)!], card(2, '客户权限申请', rows(facts), buttons, customer.estateId))
  return null
})

answer(answerApplication, ({ applicationId, agree }, me) => {
  const collaboration = collaborationOfApplication(applicationId) ?? refuse('该申请不存在')
  const { id, estateId, name } = customerOf(collaboration.customerId)!
  // Consultants can answer in the chat while they work in another company, so their post in the customer's company counts.
  customerToEdit({ ...me, post: me.person.posts.find(post => findAssignment(post, estateId)) }, id)
  const application = collaboration.applications.find(({ id }) => id === applicationId)!
  if (application.state !== 'waiting')
    refuse('该申请已处理')
  application.state = agree ? 'approved' : 'rejected'
  if (agree)
    grantAccess(collaboration, application.userId, application.authority)
  const target = { url: '/plapp-customer/detail/index', p: { id } }
  const facts = rows({ 客户: name, 申请权限: authorityEnum[application.authority] })
  const buttons = agree ? [openButton('查看客户', target.url, target.p)] : []
  notify([personOf(application.userId)!], card(2, `客户权限申请${agree ? '已通过' : '被拒绝'}`, facts, buttons, estateId))
  return { target }
})
