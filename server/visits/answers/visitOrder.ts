import type { Me } from '../../account/sessions'
import type { Customer } from '../../customers/customers'
import type { KnownCustomer } from '@/api/visitOrder'
import { fetchAddVisitApi, fetchVisitAddNext, hasApiExport } from '@/api/visitOrder'
import { HOUR, startOfDay, toTime } from '@/utils/date'
import { allConsultantsOf } from '../../account/teams'
import { arrivalCard } from '../../chat/cards'
import { notify } from '../../chat/notify'
import { answer, refuse } from '../../core/http'
import { formatTimestamp, maskedPhone } from '../../core/texts'
import { projectCustomers } from '../../customers/customerAccess'
import { addCustomer, customerOf, customers } from '../../customers/customers'
import { matchOrder } from '../../reception/visitOrders'
import { bindToVisitOrder } from '../../reception/waiting'
import { consultant } from '../visitRecords'
import { addVisit, visits } from '../visits'

function toKnownCustomer(customer: Customer, visitTime: string, me: Me): KnownCustomer {
  const customerVisits = visits.filter(({ customerId }) => customerId === customer.id)
  const sameDay = customerVisits.find(({ startTime }) => startOfDay(startTime) === startOfDay(toTime(visitTime)))
  return {
    id: customer.id,
    name: customer.name,
    phone: maskedPhone(customer.phone),
    avatar: customer.avatar?.url,
    gender: customer.gender,
    createTime: customerVisits.length ? formatTimestamp(customerVisits.at(-1)!.startTime) : '',
    userId: customer.consultantId,
    // For a colleague's customer, the app shows the colleague; for the user's own, the consultant who receives the customer that day.
    user: consultant(customer.consultantId === me.userId ? sameDay?.userId ?? me.userId : customer.consultantId),
    sameDayLastVisitId: sameDay?.id,
    sameDayLastVisitUserIds: sameDay && [sameDay.userId, ...sameDay.assistantIds],
  }
}

/** A full phone number identifies a customer. A masked number finds all customers who may be meant. */
answer(fetchVisitAddNext, ({ isFullPhone, phone, phonePrefix, phoneSuffix, visitTime }, me) => {
  // Fewer digits would match too many customers.
  if (phoneSuffix.length < 4)
    refuse('手机号格式错误')
  const customers = projectCustomers(me)
  const precise = isFullPhone && customers.find(customer => customer.phone === phone)
  if (precise)
    return { matchType: 1, preciseCustomer: toKnownCustomer(precise, visitTime, me) }
  const suspected = customers.filter(customer => customer.phone.startsWith(phonePrefix) && customer.phone.endsWith(phoneSuffix))
  if (!suspected.length)
    return { matchType: 0 }
  return { matchType: 2, suspectedCustomers: suspected.map(customer => toKnownCustomer(customer, visitTime, me)) }
})

answer(fetchAddVisitApi, (visitOrder, { userId: writerId, estateId }) => {
  const { phone = '', name, gender = 0, customerId, userId, minorUserIds = [], visitTime = '', visitCount: order = 1 } = visitOrder
  const startTime = toTime(visitTime)
  if (!phone || Number.isNaN(startTime) || !userId || !(order > 0))
    refuse('来访单信息不完整')
  const consultants = allConsultantsOf(estateId).map(({ userId }) => userId)
  if (![userId, ...minorUserIds].every(id => consultants.includes(id)))
    refuse('接待销售不在该项目中')
  // Two users may write the first visit order of a new customer at the same time; both must get the same customer.
  const isSame = (customer: Customer) => customer.estateId === estateId && customer.phone === phone.trim() && !phone.includes('*')
  const existing = customerId ? customerOf(customerId) : customers.find(isSame)
  if (customerId && existing?.estateId !== estateId)
    refuse('没有查看该客户的权限')
  const customer = existing ?? addCustomer({ name: name.trim(), phone: phone.trim(), gender, estateId, consultantId: userId })
  if (customer.phone.includes('*') && !phone.includes('*'))
    customer.phone = phone.trim()
  // A customer without a name is called 客户 and the end of the phone number, until a user enters the name.
  if (name && customer.name === `客户${phone.slice(-4)}`)
    Object.assign(customer, { name: name.trim(), gender: gender || customer.gender })
  const visit = addVisit({ customerId: customer.id, estateId, userId, assistantIds: minorUserIds, order, startTime })
  // Tells the consultant about the arrival, unless it was more than an hour ago: then the customer isn't waiting any more.
  if (userId !== writerId && startTime > Date.now() - HOUR)
    notify([{ id: userId }], arrivalCard(customer, formatTimestamp(startTime).slice(0, 16), visit))
  const reception = matchOrder(visit, writerId)
  if (reception)
    bindToVisitOrder(reception)
  return visit.id
})

answer(hasApiExport, () => false)
