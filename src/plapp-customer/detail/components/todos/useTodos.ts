import type { CustomerEvent } from './eventKinds'
import type { useReception } from './useReception'
import type { Todo } from '@/api/customerDetail'
import { postTodo } from '@/api/customerDetail'
import { verifyEstateByProduction } from '@/pl-base/session/rights'
import { hasAllManageRole, hasManageRole } from '@/pl-base/session/roles'
import { bindTarget, formTarget, todoParams, todoTarget } from './todoTarget'

interface Page {
  ids: Record<string, string>
  /** Whether the user may lead a guided reception. */
  hasSop: () => Promise<boolean>
  show: (event: CustomerEvent) => void
  openMemo: () => void
  reception: ReturnType<typeof useReception>
}

/** A customer's reminders: the page speaks up about the most pressing one, and a tap leads to what settles it. */
export function useTodos({ ids, hasSop, show, openMemo, reception }: Page) {
  /** After each load. False: nothing more is to be said. */
  async function promptReception(todos: Todo[]): Promise<boolean> {
    const incomplete = todos.filter(({ linkCode }) => linkCode === 'dizev_cus_sale_perfect')
    if (!await hasSop()) {
      await Promise.all(incomplete.map(({ id }) => postTodo({ todoId: id })))
      return true
    }
    const open = incomplete.find(({ status }) => !status)
    if (!open)
      return reception.showSummary(ids.DIZEV!)
    await reception.start({ customerId: todoParams(open).customerId ?? ids.DIZEV!, todoId: open.id, showIgnore: true })
    return false
  }

  async function handleTodoList(todos: Todo[]): Promise<void> {
    const openOne = (code: string) => todos.find(({ linkCode, status }) => linkCode === code && !status)

    const unbound = openOne('zevovoz_visit_new')
    if (unbound)
      return show({ type: 'bind-audio', target: bindTarget(ids.AI_VOICE!), todoId: unbound.id })

    const unwritten = openOne('dizev_cus_event_new')
    if (unwritten) {
      const { eventRecordId } = todoParams(unwritten)
      return eventRecordId ? show({ type: 'fill-form', target: formTarget(eventRecordId, hasAllManageRole()), todoId: unwritten.id }) : undefined
    }

    const goesOn = !hasAllManageRole() || await promptReception(todos).catch(() => false)
    if (goesOn && todos.some(({ linkCode }) => linkCode === 'memo_reminder'))
      openMemo()
  }

  function onHintTap(todo: Todo): void {
    if (todo.linkCode === 'memo_reminder')
      return openMemo()
    const target = todoTarget(todo, ids, hasManageRole())
    if (target)
      verifyEstateByProduction(target)
  }

  return { handleTodoList, onHintTap }
}
