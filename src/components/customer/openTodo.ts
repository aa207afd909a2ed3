import type { Todo } from '@/api/customerDetail'
import { withQuery } from '@/kit/query'
import { verifyEstateByProduction } from '@/pl-base/session/rights'
import { hasManageRole } from '@/pl-base/session/roles'
import { todoEnum } from '@/utils/labels/customer'
import { isRecord } from '@/utils/types'

function readParams(text?: string): Record<string, unknown> | undefined {
  try {
    const params: unknown = JSON.parse(text || '{}')
    return isRecord(params) ? params : undefined
  }
  catch {}
}

/** Opens what a reminder asks for. One that cannot be read opens nothing. */
export async function openTodo({ linkCode, params: text, status }: Todo): Promise<void> {
  const kind = todoEnum[linkCode]
  const params = readParams(text)
  if (!kind || !params)
    return
  const { customerId, eventRecordId = '' } = params
  const address = linkCode === 'dizev_cus_event_new' && status !== 1 && eventRecordId
    ? withQuery('/plapp-beta/collect-cus-info/index', { eventRecordId, isMaster: Number(hasManageRole()) })
    : withQuery(kind.path, linkCode === 'zevovoz_visit_new' ? { cusId: customerId, eventRecordId, type: 'bind' } : params)
  await verifyEstateByProduction({ production: kind.production, redirectUrl: address })
}

const TIME = /\d{4}\.\d{2}\.\d{2}\s\d{2}:\d{2}:\d{2}/

/** The time that a reminder's title holds stands apart from its words. */
export function spiltTitle(title: string): { text: string, time: string } {
  const [time = ''] = TIME.exec(title) ?? []
  return { text: title.replace(time, '').trim(), time: time.replaceAll('.', '/') }
}
