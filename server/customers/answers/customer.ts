import type { Me } from '../../account/sessions'
import type { Customer } from '../customers'
import type { CustomerRow } from '@/api/customer'
import { closeMeShare, closeMeShareBtn, customerListSearch, getCardConfig, getCustomerList, getCustomerOne, saveCardConfig } from '@/api/customer'
import { personOf } from '../../account/people'
import { answer } from '../../core/http'
import { pageOf, parsePaging } from '../../core/paging'
import { maskedPhone } from '../../core/texts'
import { isRecorded, lengthOf } from '../../visits/visits'
import { collaborationOf, endSharing, isShared } from '../collaborations'
import { customerFor, mayEditCustomer } from '../customerAccess'
import { lastVisitOf, latestEventTime, remindersOf, serviceScore, statusOf, visitStage } from '../customerFacts'
import { answerOf, profileFields } from '../customerFields'
import { customersInGroup, searchCustomers } from '../customerGroups'
import { visitsBy } from '../customerVisits'
import { arrangeCards, cardsOf } from '../listCards'
import { scoreOfVisit } from '../serviceScores'

answer(getCardConfig, (_, me) => ({ cards: cardsOf(me) }))
answer(saveCardConfig, ({ cards }, me) => {
  arrangeCards(me, cards)
  return null
})

/** The profile's answers that the user has chosen for the list. Customers without a recorded visit have no tags. */
function tagsOf(customer: Customer, me: Me): CustomerRow['tags'] {
  if (!visitsBy(customer).some(isRecorded))
    return []
  const cards = cardsOf(me).filter(({ cardType, show }) => cardType && show)
  return cards.flatMap(({ cardValue }) => profileFields.filter(({ id }) => id === cardValue))
    .map(field => ({ tagName: field.title, tagValue: answerOf(customer, field) }))
    .filter(({ tagValue }) => tagValue)
}

export function rowOf(customer: Customer, me: Me): CustomerRow {
  const { id, name, phone, avatar, gender, intent, aiIntent, deal, valid, followers } = customer
  const last = lastVisitOf(customer)
  const isEditable = mayEditCustomer(me, customer)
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
    tempEvent: { newEventTime: latestEventTime(customer) },
    lastVisit: last && { visitDuration: lengthOf(last), serviceScore: scoreOfVisit(last) },
    tags: tagsOf(customer, me),
    todos: remindersOf(customer, me),
    focus: Number(followers.includes(me.userId)),
    isShare: isShared(customer),
    collaborateId: collaborationOf(customer).id,
    isFocusBtn: isEditable,
    isValidBtn: isEditable,
  }
}

answer(getCustomerList, ({ page, size, groupId, key, tempCondition }, me) => {
  const customers = key ? searchCustomers(me, key) : customersInGroup(me, groupId, tempCondition)
  return {
    content: customers.slice((page - 1) * size, page * size).map(customer => rowOf(customer, me)),
    total: customers.length,
    totalPages: Math.ceil(customers.length / size),
    page,
  }
})

answer(customerListSearch, ({ key, ...paging }, me) =>
  pageOf(searchCustomers(me, key), parsePaging(paging), customer => rowOf(customer, me)))
answer(getCustomerOne, ({ id }, me) => rowOf(customerFor(me, id), me))

const SHARED_BY_ME = '5'
answer(closeMeShareBtn, (_, me) => customersInGroup(me, SHARED_BY_ME).length > 0)
answer(closeMeShare, (_, me) => {
  customersInGroup(me, SHARED_BY_ME).forEach(endSharing)
  return null
})
