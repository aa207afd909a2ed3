import type { CustomerEvent } from './eventKinds'
import type { Todo } from '@/api/customerDetail'
import { withQuery } from '@/kit/query'
import { todoEnum } from '@/utils/labels/customer'

interface TodoParams { eventRecordId?: string, customerId?: string }

/** Unreadable parameters count as none. */
export function todoParams({ params }: Todo): TodoParams {
  try {
    return JSON.parse(params ?? '') ?? {}
  }
  catch {
    return {}
  }
}

export function formTarget(eventRecordId: string, isMaster: boolean): CustomerEvent['target'] {
  return { production: 'dizev', redirectUrl: withQuery('/plapp-beta/collect-cus-info/index', { eventRecordId, isMaster: Number(isMaster) }) }
}

export function bindTarget(cusId: string): CustomerEvent['target'] {
  return { production: 'card', redirectUrl: withQuery(todoEnum.zevovoz_visit_new!.path, { cusId, type: 'bind' }) }
}

/** The page that settles a reminder; none for those that are settled here, or unknown. */
export function todoTarget(todo: Todo, ids: Record<string, string>, isMaster: boolean): CustomerEvent['target'] | undefined {
  const { eventRecordId } = todoParams(todo)
  if (todo.linkCode === 'zevovoz_visit_new')
    return bindTarget(ids.AI_VOICE!)
  if (todo.linkCode !== 'dizev_cus_event_new')
    return
  if (todo.status !== 1 && eventRecordId)
    return formTarget(eventRecordId, isMaster)
  return { production: 'dizev', redirectUrl: withQuery(todoEnum.dizev_cus_event_new!.path, { customerId: ids.DIZEV }) }
}
