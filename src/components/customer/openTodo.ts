import type { CustomerIds, Todo } from '@/api/customerDetail'
import { withQuery } from '@/kit/query'
import { verifyEstateByProduction } from '@/pl-base/session/rights'
import { hasManageRole } from '@/pl-base/session/roles'
import { todoEnum } from '@/utils/labels/customer'
import { isRecord } from '@/utils/types'

/** The page that settles a reminder, and the application that it belongs to. */
export interface TodoTarget { production: 'card' | 'dizev', redirectUrl: string }

/** Nothing where they cannot be read. */
export function todoParams({ params }: Todo): Record<string, string> | undefined {
  try {
    const read: unknown = JSON.parse(params || '{}')
    return isRecord(read) ? read as Record<string, string> : undefined
  }
  catch {}
}

interface Known {
  /** A customer's page knows the ids better than the reminder. */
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

/** Opens what a reminder asks for, from wherever it is listed. One that cannot be read opens nothing. */
export async function openTodo(todo: Todo, ids?: CustomerIds): Promise<void> {
  const target = todoTarget(todo, { ids })
  if (target)
    await verifyEstateByProduction(target)
}

const TIME = /\d{4}\.\d{2}\.\d{2}\s\d{2}:\d{2}:\d{2}/

/** The time that a reminder's title holds stands apart from its words. */
export function splitTitle(title = ''): { text: string, time: string } {
  const [time = ''] = TIME.exec(title) ?? []
  return { text: title.replace(time, '').trim(), time: time.replaceAll('.', '/') }
}
