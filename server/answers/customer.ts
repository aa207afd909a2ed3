import type { Customer } from '../world/customers'
import type { Me } from '../world/sessions'
import type { CardItem, CustomerRow } from '@/api/customer'
import { closeMeShare, closeMeShareBtn, getCardConfig, getCustomerList, getCustomerOne } from '@/api/customer'
import { answer } from '../http'
import { maskedPhone } from '../texts'
import { customerFor } from '../world/customerAccess'
import { latestEvent, remindersOf, serviceScore, shares, statusOf, visitsBy, visitStage } from '../world/customerFacts'
import { customersIn, mayEdit } from '../world/customerGroups'
import { customerOf } from '../world/customers'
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
function tagsOf({ id, profile }: Customer): CustomerRow['tags'] {
  const heard = visitsBy(id).filter(({ recordingIds }) => recordingIds.length).length
  if (heard > 1)
    return [{ tagName: '购房目的', tagValue: profile.purpose }, { tagName: '意向户型', tagValue: profile.rooms }, { tagName: '预算', tagValue: profile.budget }]
  return heard && Number(id) % 2 ? [{ tagName: '客户关注点', tagValue: profile.concerns.join('、') }] : []
}

function rowOf(customer: Customer, me: Me): CustomerRow {
  const { id, name, phone, avatar, gender, intent, aiIntent, deal, valid, followers } = customer
  const [last] = visitsBy(id)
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
    isShare: shares.has(id),
    isFocusBtn: true,
    isValidBtn: mayEdit(me, customer),
  }
}

const finds = (key: string) => ({ name, phone }: Customer) => name.includes(key) || phone.includes(key)

answer(getCustomerList, ({ page, size, groupId, key = '', tempCondition }, me) => {
  const found = customersIn(me, groupId, tempCondition).filter(finds(key))
  return {
    content: found.slice((page - 1) * size, page * size).map(customer => rowOf(customer, me)),
    total: found.length,
    totalPages: Math.ceil(found.length / size),
    page,
  }
})

answer(getCustomerOne, ({ id }, me) => rowOf(customerFor(me, id), me))

function sharedBy({ userId, estateId }: Me) {
  return [...shares.keys()].filter((id) => {
    const customer = customerOf(id)!
    return customer.consultantId === userId && customer.estateId === estateId
  })
}
answer(closeMeShareBtn, (_, me) => sharedBy(me).length > 0)
answer(closeMeShare, (_, me) => {
  sharedBy(me).forEach(id => shares.delete(id))
  return null
})
