import type { Me } from '../account/sessions'
import type { Customer } from './customers'
import type { Todo } from '@/api/customerDetail'
import { DAY, fromDate } from '@/utils/date'
import { isManager } from '../account/people'
import { assessmentBy } from '../assessment/assessments'
import { isMeetingDue } from '../assessment/meetings'
import { visitsBy } from './customerVisits'
import { isSent, memoOf } from './memos'

/** What users did with their reminders, whose ids begin with the customer's. */
export const settledTodos = new Map<string, 'done' | 'ignored'>()

const settled = ({ id }: Todo) => settledTodos.get(id)

/** What waits to be done about a customer, the newest first: it follows from their visits and their memo. Only managers are called to meetings. */
export function todosOf(customer: Customer, me?: Me): Todo[] {
  const leads = me && isManager(me, customer.estateId)
  const todos = visitsBy(customer).reverse().flatMap((visit): Todo[] => {
    const age = Date.now() - visit.startTime
    const since = fromDate(visit.startTime, 'yyyy.MM.dd hh:mm:ss')
    const paramsFor = (customerId?: string) => JSON.stringify({ eventRecordId: `e${visit.id}`, visitId: visit.id, customerId })
    const unbound = customer.zeVovozId && !visit.special && !visit.recordingIds.length && age < 30 * DAY
    const unwritten = customer.dizevId && !visit.special && age < 7 * DAY
    return [
      ...unbound ? [{ id: `${customer.id}-bind-${visit.id}`, linkCode: 'zevovoz_visit_new', status: 0, title: `客户来访案场，需绑定录音 ${since}`, params: paramsFor(customer.zeVovozId) }] : [],
      ...unwritten ? [{ id: `${customer.id}-form-${visit.id}`, linkCode: 'dizev_cus_event_new', status: assessmentBy(`e${visit.id}`)!.status, title: `客户来访案场，需完善盘客表 ${since}`, params: paramsFor(customer.dizevId) }] : [],
      ...unwritten && leads && isMeetingDue(customer, visit) ? [{ id: `${customer.id}-meeting-${visit.id}`, linkCode: 'dizev_cus_sale_perfect', status: 0, title: `客户来访案场，需盘客 ${since}`, params: JSON.stringify({ id: customer.id, visitId: visit.id, customerId: customer.dizevId }) }] : [],
    ]
  })
  const memo = memoOf(customer.id)
  if (memo && isSent(memo))
    todos.push({ id: `${customer.id}-memo`, linkCode: 'memo_reminder', status: Number(memo.done), title: `备忘提醒：${memo.memo}`, params: JSON.stringify({ id: customer.id, memo: 1 }) })
  return todos.filter(todo => settled(todo) !== 'ignored').map(todo => settled(todo) ? { ...todo, status: 1 } : todo)
}
