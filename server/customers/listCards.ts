import type { Me } from '../account/sessions'
import type { CardItem } from '@/api/customer'
import { profileFields } from './customerFields'

const basic = {
  name: '客户姓名',
  phone: '客户手机号',
  cus_name: '销售顾问',
  service_score: '服务分',
  intent_level: '人工评级',
  ai_intent_level: 'AI评级',
  deal_status: '客户状态',
  visit_status: '来访阶段',
  event: '客户动态',
  last_visit_duration: '最近来访时长',
  last_service_score: '最近服务分',
  todo: '提醒',
}
const shownFirst = ['tag_purpose', 'tag_rooms', 'tag_budget']

function firstCards(): CardItem[] {
  return [
    ...Object.entries(basic).map(([cardValue, cardName]) => ({ cardType: 0, cardValue, cardName, show: true })),
    ...profileFields.map(({ id, title }) => ({ cardType: 1, cardValue: id, cardName: title, show: shownFirst.includes(id) })),
  ]
}

/** What the customer list shows about each customer, in the user's own order, by user and project. */
export const listCards = new Map<string, CardItem[]>()
const keyOf = ({ userId, estateId }: Me) => `${userId} ${estateId}`

export const cardsOf = (me: Me) => listCards.get(keyOf(me)) ?? firstCards()

/** Cards that are not in `chosen` keep their order after the others. */
export function arrangeCards(me: Me, chosen: CardItem[]): void {
  const cards = cardsOf(me)
  const named = chosen.flatMap(({ cardValue, show }) => cards.filter(card => card.cardValue === cardValue).map(card => ({ ...card, show })))
  listCards.set(keyOf(me), [...named, ...cards.filter(card => !named.some(({ cardValue }) => cardValue === card.cardValue))])
}
