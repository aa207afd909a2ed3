import type { Customer } from '../customers/customers'
import type { Visit } from '../visits/visits'
import type { MessageOf } from '@/api/chat'
import { service } from '@/api/endpoint'
import { services } from '@/api/services'
import { projectOf } from '../account/organization'
import { personOf } from '../account/people'
import { maskedPhone } from '../core/texts'

interface Button { text: string, action: 'open' | 'request', target: { url: string, p: object } }
type Body
  = | { type: 0, content: ({ type: 'image', url: string } | { type: 'text', content: string })[] }
    | { type: 1, content: { label: string, value: string }[] }

export const openButton = (text: string, url: string, p = {}): Button => ({ text, action: 'open', target: { url, p } })
export const requestButton = (text: string, { path }: { path: string }, p = {}): Button => ({ text, action: 'request', target: { url: path, p } })

/** `type` 0: an announcement without a sender, 1: a warning, 2: information. The buttons open pages in the project `estateId`. */
export function card(type: 0 | 1 | 2, title: string, body: Body, footer: Button[] = [], estateId = '501'): Pick<MessageOf<'CustomElem'>, 'type' | 'payload'> {
  const ext = { tenantId: projectOf(estateId)!.tenantId, estateId }
  return { type: 'CustomElem', payload: { data: JSON.stringify({ type, title, body, footer, ext }) } }
}

export function rows(values: Record<string, string>): Body {
  return { type: 1, content: Object.entries(values).map(([label, value]) => ({ label, value })) }
}

/** Requests that are sent by the buttons of chat cards. The app takes their paths from the card, so `src/api` has no names for them. */
export const answerApplication = service(services.CUSTOMER).post<{ applicationId: string, agree: boolean }, { target: { url: string, p: object } }>('/customer-collaborate/approval-answer')
export const startReception = service(services.DEFAULT).post<{ customer: string }, { target: { url: string, p: object } }>('/app/reception/start-from-card')

/** A card that shows a consultant which customer has arrived. If a colleague looks after the customer, the button opens the visit instead of the customer's page. */
export function arrivalCard({ id, name, phone, estateId, consultantId }: Customer, time: string, visit?: Visit) {
  const userId = visit?.userId ?? consultantId
  const facts = { 来访客户: `${name} ${maskedPhone(phone)}`, 到访时间: time, 接待销售: personOf(userId)!.name }
  const button = userId === consultantId
    ? openButton('查看客户', '/plapp-customer/detail/index', { id })
    : openButton('查看客户', '/plapp-aicard/visitorDetail/customer', { id: visit!.id })
  const buttons = [button, requestButton('开始接待', startReception, { customer: name })]
  return card(2, '您的客户已到访', rows(facts), buttons, estateId)
}
