/*
 * Builds the customer list and its single rows, and ends the sharing of customers. A request first
 * settles which customers the user gets, by search, by group or by id, and then each becomes a row
 * gathered from visits, ratings, reminders and collaboration. Rows are computed afresh for each
 * request, so they follow changes made elsewhere.
 */
import type { Customer } from '../world/customers'
import type { Me } from '../world/sessions'
import type { CardItem, CustomerRow } from '@/api/customer'
import { closeMeShare, closeMeShareBtn, getCardConfig, getCustomerList, getCustomerOne } from '@/api/customer'
import { answer } from '../http'
import { maskedPhone } from '../texts'
import { collaborationOf, endSharing, isShared } from '../world/collaborations'
import { customerFor, mayEdit } from '../world/customerAccess'
import { lastVisitOf, latestEvent, remindersOf, serviceScore, statusOf, visitStage } from '../world/customerFacts'
import { answerOf, profileFields } from '../world/customerFields'
import { customersIn, searched } from '../world/customerGroups'
import { visitsBy } from '../world/customerVisits'
import { personOf } from '../world/people'
import { scoreOfVisit } from '../world/serviceScores'
import { lengthOf } from '../world/visits'

const cards: CardItem[] = [
  ['service_score', '服务分'],
  ['intent_level', '人工评级'],
  ['ai_intent_level', 'AI评级'],
  ['deal_status', '客户状态'],
  ['visit_status', '来访阶段'],
  ['event', '客户动态'],
  ['last_visit_duration', '最近来访时长'],
  ['last_service_score', '最近服务分'],
  ['todo', '提醒'],
].map(([cardValue, cardName]) => ({ cardValue: cardValue!, cardName: cardName!, show: true }))
answer(getCardConfig, () => ({ cards }))

/** What the recordings of the customer's visits have told. */
function tagsOf(customer: Customer): CustomerRow['tags'] {
  // Counts visits that have at least one recording, not the recordings themselves.
  const heard = visitsBy(customer).filter(({ recordingIds }) => recordingIds.length).length
  // Two or more recorded visits give three tags. A single one gives 'concerns', but only for an
  // odd customer id: 7 gets it, 8 gets nothing.
  const told = heard > 1 ? ['purpose', 'rooms', 'budget'] : heard && Number(customer.id) % 2 ? ['concerns'] : []
  // Fields without an answer are dropped, so a customer may show fewer tags than were picked.
  return profileFields.filter(({ key }) => told.includes(key)).map(field => ({ tagName: field.title, tagValue: answerOf(customer, field) })).filter(({ tagValue }) => tagValue)
}

function rowOf(customer: Customer, me: Me): CustomerRow {
  const { id, name, phone, avatar, gender, intent, aiIntent, deal, valid, followers } = customer
  const last = lastVisitOf(customer)
  // One right decides both buttons, for following and for validity.
  const isEditable = mayEdit(me, customer)
  // A missing service score is sent as -1, which keeps it apart from a real 0. The intent status
  // is 1 when the manual and the AI rating differ, and the calculated deal status holds from stage
  // 2 upwards.
  return {
    id,
    cusName: name,
    cusPhone: maskedPhone(phone),
    avatar,
    gender,
    customerStatus: statusOf(customer),
    serviceScore: serviceScore(customer) ?? -1,
    consultantName: personOf(customer.consultantId)?.name,
    valid: Number(valid),
    intentLevel: intent,
    aiIntentLevel: aiIntent,
    intentLevelStatus: Number(intent !== aiIntent),
    dealStatus: deal,
    hasVisit: Boolean(last),
    visitStatus: visitStage(customer),
    calcuDealStatus: deal > 1,
    tempEvent: { newEventTime: latestEvent(customer) },
    lastVisit: last && { visitDuration: lengthOf(last), serviceScore: scoreOfVisit(last) },
    tags: tagsOf(customer),
    todos: remindersOf(customer),
    focus: Number(followers.includes(me.userId)),
    isShare: isShared(customer),
    collaborateId: collaborationOf(customer).id,
    isFocusBtn: isEditable,
    isValidBtn: isEditable,
  }
}

answer(getCustomerList, ({ page, size, groupId, key, tempCondition }, me) => {
  // A search key wins over the group: groupId and tempCondition are then not used.
  const found = key ? searched(me, key) : customersIn(me, groupId, tempCondition)
  // Pages count from 1. With 25 found and a size of 10, page 3 holds the last 5 and there are 3
  // pages; only the customers on the page are turned into rows.
  return {
    content: found.slice((page - 1) * size, page * size).map(customer => rowOf(customer, me)),
    total: found.length,
    totalPages: Math.ceil(found.length / size),
    page,
  }
})

answer(getCustomerOne, ({ id }, me) => rowOf(customerFor(me, id), me))

/**
 * Both handlers below use this same group, so the button appears exactly when there is some
 * sharing to end.
 */
const SHARED_BY_ME = '5'
answer(closeMeShareBtn, (_, me) => customersIn(me, SHARED_BY_ME).length > 0)
answer(closeMeShare, (_, me) => {
  customersIn(me, SHARED_BY_ME).forEach(endSharing)
  return null
})
