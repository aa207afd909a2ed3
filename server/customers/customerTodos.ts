import type { Me } from '../account/sessions'
import type { Visit } from '../visits/visits'
import type { Customer } from './customers'
import type { Todo } from '@/api/customerDetail'
import { DAY, fromDate } from '@/utils/date'
import { isManager } from '../account/people'
import { assessmentBy } from '../assessment/assessments'
import { isMeetingDue } from '../assessment/meetings'
import { isStillWaiting, isUnderWay } from '../reception/visitOrders'
import { maySeeVisit } from '../visits/visitAccess'
import { isRecorded } from '../visits/visits'
import { visitsBy } from './customerVisits'
import { isReminderSent, memoOf } from './memos'

/** The reminders that users have completed or ignored, by the user's id and the reminder's. A reminder's id begins with the customer's. */
export const closedTodos = new Map<string, 'done' | 'ignored'>()

/**
 * What is left to do after a visit, once it is over.
 * Everyone who may see the visit is reminded to bind its recording; only managers are reminded of the meeting.
 */
function todosAfter(visit: Visit, customer: Customer, me?: Me): Todo[] {
  if (isStillWaiting(visit) || isUnderWay(visit))
    return []
  const { id, zeVovozId, dizevId } = customer
  const { id: visitId, startTime, special } = visit
  const age = Date.now() - startTime
  const since = fromDate(startTime, 'yyyy.MM.dd hh:mm:ss')
  const eventRecordId = `e${visitId}`
  const todos: Todo[] = []
  if (zeVovozId && !special && !isRecorded(visit) && age < 30 * DAY && (!me || maySeeVisit(me, visit))) {
    todos.push({
      id: `${id}-bind-${visitId}`,
      linkCode: 'zevovoz_visit_new',
      status: 0,
      title: `客户来访案场，需绑定录音 ${since}`,
      params: JSON.stringify({ eventRecordId, visitId, customerId: zeVovozId }),
    })
  }
  if (!dizevId || special || age >= 7 * DAY)
    return todos
  todos.push({
    id: `${id}-form-${visitId}`,
    linkCode: 'dizev_cus_event_new',
    status: assessmentBy(eventRecordId)!.status,
    title: `客户来访案场，需完善盘客表 ${since}`,
    params: JSON.stringify({ eventRecordId, visitId, customerId: dizevId }),
  })
  if (me && isManager(me, customer.estateId) && isMeetingDue(customer, visit)) {
    todos.push({
      id: `${id}-meeting-${visitId}`,
      linkCode: 'dizev_cus_sale_perfect',
      status: 0,
      title: `客户来访案场，需盘客 ${since}`,
      params: JSON.stringify({ id, visitId, customerId: dizevId }),
    })
  }
  return todos
}

/** The reminders about a customer: first those about the visits, from the newest to the oldest, then that of the memo. */
export function todosOf(customer: Customer, me?: Me): Todo[] {
  const todos = visitsBy(customer).reverse().flatMap(visit => todosAfter(visit, customer, me))
  const memo = memoOf(customer.id)
  // If this reminder is in the list and nothing else is due, the customer's page opens the memo.
  if (memo && isReminderSent(memo) && !memo.done) {
    todos.push({
      id: `${customer.id}-memo`,
      linkCode: 'memo_reminder',
      status: 0,
      title: `备忘提醒：${memo.memo}`,
      params: JSON.stringify({ id: customer.id, memo: 1 }),
    })
  }
  // People without a login see the reminders as the consultant sees them.
  const closedAs = ({ id }: Todo) => closedTodos.get(`${me?.userId ?? customer.consultantId} ${id}`)
  return todos.filter(todo => closedAs(todo) !== 'ignored').map(todo => closedAs(todo) ? { ...todo, status: 1 } : todo)
}
