import type { CustomerIds, Todo } from '@/api/customerDetail'
import { withQuery } from '@/kit/query'
import { verifyEstateByProduction } from '@/pl-base/session/rights'
import { hasManageRole } from '@/pl-base/session/roles'
import { todoEnum } from '@/utils/labels/customer'
import { isRecord } from '@/utils/types'

/** The page on which the user deals with a reminder, and the application that it belongs to. */
export interface TodoTarget { production: 'card' | 'dizev', redirectUrl: string }

/** Undefined if the parameters cannot be read. */
export function todoParams({ params }: Todo): Record<string, string> | undefined {
  try {
    const read: unknown = JSON.parse(params || '{}')
    return isRecord(read) ? read as Record<string, string> : undefined
  }
  catch {}
}

interface Known {
  /** The ids that the customer's page has loaded. They are used instead of the id in the reminder. */
  ids?: CustomerIds
  isMaster?: boolean
}

export function todoTarget(todo: Todo, { ids = {}, isMaster = hasManageRole() }: Known = {}): TodoTarget | undefined {
  const { linkCode, status } = todo
  const kind = todoEnum[linkCode]
  const params = todoParams(todo)
  if (!kind || !params)
    return
  const { customerId, eventRecordId = '' } = params
  const to = (path: string, query: object) => ({ production: kind.production, redirectUrl: withQuery(path, query) })
  if (linkCode === 'zevovoz_visit_new')
    return to(kind.path, { cusId: ids.voice ?? customerId, eventRecordId, type: 'bind' })
  if (linkCode !== 'dizev_cus_event_new')
    return to(kind.path, params)
  return status !== 1 && eventRecordId
    ? to('/plapp-beta/collect-cus-info/index', { eventRecordId, isMaster: Number(isMaster) })
    : to(kind.path, { ...params, customerId: ids.dizev ?? customerId })
}

/** Opens the page on which the user deals with a reminder. If the reminder cannot be read, nothing opens. */
export async function openTodo(todo: Todo, ids?: CustomerIds): Promise<void> {
  const target = todoTarget(todo, { ids })
  if (target)
    await verifyEstateByProduction(target)
}

const TIME = /\d{4}\.\d{2}\.\d{2}\s\d{2}:\d{2}:\d{2}/

/** Separates the time in a reminder's title from the text. */
export function splitTitle(title = ''): { text: string, time: string } {
  const [time = ''] = TIME.exec(title) ?? []
  return { text: title.replace(time, '').trim(), time: time.replaceAll('.', '/') }
}
