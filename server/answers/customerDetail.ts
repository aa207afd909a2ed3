/*
 * Serves the page of a single customer and takes the changes made on it. Reading goes through
 * customerFor, while changes to the customer itself go through customerToEdit, and both come
 * before any data is used or written. Settled reminders and hidden fields are kept in shared
 * collections outside the customer, under ids that begin with the customer's id.
 */
import type { Customer } from '../world/customers'
import type { Me } from '../world/sessions'
import { cusVisitInfo, fetchCusAudiosApi, fetchHasSopApi, fetchIgnoreTodoApi, fetchLastDizevSopApi, fetchSnapshotListApi, fetchSopStageApi, getConsultantInfoApi, getTimeVisit, getUserAuthorityApi, postApprovalInitiateApi, postFocus, postTodo, postValid, postViewLogApi, reWhiteSketchApi, settingCopyTag, settingHiddenField, updateCustomerAvatar, whiteSketchApi } from '@/api/customerDetail'
import { uploads, uploadUrl } from '../files'
import { answer, refuse } from '../http'
import { clock, maskedPhone } from '../texts'
import { authorityOver, customerFor, customerToEdit } from '../world/customerAccess'
import { customerOf } from '../world/customers'
import { settledTodos, todosOf } from '../world/customerTodos'
import { visitsBy } from '../world/customerVisits'
import { isManager, personOf } from '../world/people'
import { changesOf, descriptionOf, hiddenFields, portraitOf, sketchOf } from '../world/portrait'
import { minutesOf } from '../world/visits'

/**
 * Turns the three outside ids into pairs of source and id, leaving out those the customer does not
 * have.
 */
const idsOf = ({ dizevId, zeVovozId, thirdId }: Customer) => Object.entries({ dizev: dizevId, zevovoz: zeVovozId, third: thirdId }).flatMap(([trace, bid]) => bid ? [{ trace, bid }] : [])

answer(cusVisitInfo, ({ tavoId }, me) => {
  const customer = customerFor(me, tavoId)
  const todos = todosOf(customer)
  // The last visit is undefined for a customer who has not come yet, hence the fallbacks below.
  const last = visitsBy(customer).at(-1)
  // The visit status is the order of the last visit, capped at 5: a seventh visit gives 5, no
  // visit gives 0. Only two reminders are sent, but the count covers them all.
  return {
    mappingList: idsOf(customer),
    avatar: customer.avatar,
    cusName: customer.name,
    cusPhone: maskedPhone(customer.phone),
    gender: customer.gender,
    consultantName: personOf(customer.consultantId)!.name,
    visitStatus: Math.min(last?.order ?? 0, 5),
    visitTime: last ? clock(last.startTime).slice(0, -3) : '',
    dealStatus: customer.deal,
    focus: Number(customer.followers.includes(me.userId)),
    valid: Number(customer.valid),
    isFocusBtn: true,
    isValidBtn: true,
    todoList: todos.slice(0, 2),
    todoCount: todos.length,
    tagClassList: portraitOf(customer),
  }
})

// Turned round so that the last visit comes first. Reversing works in place, so this relies on
// visitsBy handing out an array of its own.
answer(getTimeVisit, ({ tavoId }, me) => visitsBy(customerFor(me, tavoId)).reverse().map(visit => ({
  id: visit.id,
  visitStartTime: clock(visit.startTime).slice(0, -3),
  visitCount: visit.order,
  specialVisit: Number(Boolean(visit.special)),
  duration: `${minutesOf(visit)}分钟`,
  specialReason: visit.special?.specialReason ?? '',
})))

answer(updateCustomerAvatar, ({ customerId, avatar }, me) => {
  // The avatar is sent as the id of an earlier upload. The right to edit is checked first, and an
  // unknown upload refuses before anything is assigned.
  customerToEdit(me, customerId).avatar = uploads.has(avatar) ? { url: uploadUrl(avatar) } : refuse('图片不存在')
  return null
})

answer(fetchSnapshotListApi, ({ tavoId, page, size }, me) => {
  const changes = changesOf(customerFor(me, tavoId))
  // Pages count from 1, and the numbers arrive as text: page '3' with size '20' starts at 40.
  const from = (Number(page) - 1) * Number(size)
  return { content: changes.slice(from, from + Number(size)), total: changes.length, totalPages: Math.ceil(changes.length / Number(size)) }
})

answer(fetchCusAudiosApi, ({ cusId }, me) => visitsBy(customerFor(me, cusId)).flatMap(({ recordingIds }) => recordingIds).map(id => ({ id })))

answer(postFocus, ({ tavoId, follow }, me) => {
  const customer = customerToEdit(me, tavoId)
  // The user is always removed first and added again only when following, so following twice
  // leaves one entry.
  customer.followers = [...customer.followers.filter(id => id !== me.userId), ...follow ? [me.userId] : []]
  return null
})
answer(postValid, ({ tavoId, valid }, me) => {
  customerToEdit(me, tavoId).valid = valid
  return null
})

/**
 * Ids of reminders and of portrait fields start with the customer's id up to the first hyphen:
 * '17-3' belongs to customer 17.
 */
const customerIn = (id: string) => id.split('-')[0]!
function settle(me: Me, todoId: string, how: 'done' | 'ignored') {
  // Called only for its refusal, so that no one settles a reminder of a customer out of their
  // reach.
  customerFor(me, customerIn(todoId))
  settledTodos.set(todoId, how)
  return null
}
answer(postTodo, ({ todoId }, me) => settle(me, todoId, 'done'))
answer(fetchIgnoreTodoApi, ({ todoId }, me) => settle(me, todoId, 'ignored'))

// ── Description ─────────────────────────────────────────────────────────────

answer(settingCopyTag, ({ tavoId }, me) => descriptionOf(customerFor(me, tavoId)))
answer(settingHiddenField, ({ id, hasShow }, me) => {
  customerFor(me, customerIn(id))
  // The flag counts as a number: '1' shows the field again, '0' hides it. Being a set,
  // hiddenFields takes repeated requests without effect.
  if (Number(hasShow))
    hiddenFields.delete(id)
  else
    hiddenFields.add(id)
  return null
})
answer(whiteSketchApi, ({ tavoId }, me) => ({ sketch: sketchOf(customerFor(me, tavoId)) }))
// Asking for a new sketch needs the right to edit, unlike reading it, and the text is sent bare
// instead of inside an object.
answer(reWhiteSketchApi, ({ tavoId }, me) => sketchOf(customerToEdit(me, tavoId)))

// ── Rights ──────────────────────────────────────────────────────────────────

answer(getUserAuthorityApi, ({ tavoId }, me) => {
  // Looked up without a check of rights, because here a lack of rights is the answer and not a
  // reason to refuse. An unknown customer gives 'NONE' as well.
  const customer = customerOf(tavoId)
  return { authority: customer ? authorityOver(me, customer) : 'NONE' }
})
answer(getConsultantInfoApi, ({ tavoId }, me) => {
  // Only these two fields are picked, so the rest of the person's record is not sent.
  const { id, name } = personOf(customerFor(me, tavoId).consultantId)!
  return { id, name }
})
answer(postViewLogApi, () => null)
answer(postApprovalInitiateApi, () => null)

// ── Guided reception ────────────────────────────────────────────────────────

answer(fetchHasSopApi, (_, { post }) => isManager(post))
answer(fetchLastDizevSopApi, () => null)
answer(fetchSopStageApi, ({ tavoId }, me) => ({ stage: 0, bizId: visitsBy(customerFor(me, tavoId)).at(-1)?.id ?? '' }))
