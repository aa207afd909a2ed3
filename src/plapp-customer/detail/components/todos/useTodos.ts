import type { CustomerEvent } from './eventKinds'
import type { useMeetingOffer } from './useMeetingOffer'
import type { CustomerIds, Todo } from '@/api/customerDetail'
import { postTodo } from '@/api/customerDetail'
import { openTodo, todoParams, todoTarget } from '@/components/customer/openTodo'
import { hasAllManageRole } from '@/pl-base/session/roles'

interface Page {
  ids: () => CustomerIds
  /** Whether the user may lead meetings about customers (盘客). Undefined if the server did not answer. */
  hasSop: () => Promise<boolean | undefined>
  show: (event: CustomerEvent) => void
  openMemo: () => void
  meeting: ReturnType<typeof useMeetingOffer>
}

/** A customer's reminders. The page itself asks the user about the most urgent one; a tap on a reminder opens the page where it can be done. */
export function useTodos({ ids, hasSop, show, openMemo, meeting }: Page) {
  function startMeeting(todo: Todo) {
    const customerId = todoParams(todo)?.customerId ?? ids().dizev!
    return meeting.start({ customerId, todoId: todo.id, showIgnore: true })
  }

  /** Asks a manager about a meeting that is due, or points out the last summary. False: the page shows no other reminder, because it has asked, or the server didn't answer. */
  async function offerMeeting(todos: Todo[]): Promise<boolean> {
    const incomplete = todos.filter(({ linkCode }) => linkCode === 'dizev_cus_sale_perfect')
    const mayLead = await hasSop()
    if (mayLead === false)
      await Promise.all(incomplete.map(({ id }) => postTodo({ todoId: id })))
    if (!mayLead)
      return true
    const open = incomplete.find(({ status }) => !status)
    if (!open)
      return meeting.showSummary(ids().dizev!)
    await startMeeting(open)
    return false
  }

  async function handleTodoList(todos: Todo[]): Promise<void> {
    const openOne = (code: string) => todos.find(({ linkCode, status }) => linkCode === code && !status)

    const unbound = openOne('zevovoz_visit_new')
    const unwritten = openOne('dizev_cus_event_new')
    const due = unbound ?? unwritten
    if (due) {
      const target = todoTarget(due, { ids: ids(), isMaster: hasAllManageRole() })
      if (target && (unbound || todoParams(due)?.eventRecordId))
        show({ type: unbound ? 'bind-audio' : 'fill-form', target, todoId: due.id })
      return
    }

    const goesOn = !hasAllManageRole() || await offerMeeting(todos).catch(() => false)
    if (goesOn && todos.some(({ linkCode }) => linkCode === 'memo_reminder'))
      openMemo()
  }

  function onHintTap(todo: Todo): void {
    if (todo.linkCode === 'memo_reminder')
      openMemo()
    // The page itself asks about a meeting that is due, so a tap on this reminder does nothing.
    else if (todo.linkCode !== 'dizev_cus_sale_perfect')
      openTodo(todo, ids())
  }

  return { handleTodoList, onHintTap }
}
