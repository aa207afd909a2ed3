import type { CustomerEvent } from './eventKinds'
import type { DizevId, Procedure, TavoId } from '@/api/customerDetail'
import { fetchLastDizevSopApi, fetchSopStageApi } from '@/api/customerDetail'
import { succeeded } from '@/api/endpoint'
import { toast } from '@/kit/feedback'
import { withQuery } from '@/kit/query'

interface Asked { customerId: DizevId, todoId?: string, showIgnore: boolean }

const FINISHED = 3
const SUMMARISED = 2

/** Leads a customer's guided reception on from where the last one stopped. */
export function useReception(tavoId: TavoId, show: (event: CustomerEvent) => void) {
  const pages = '/plapp-beta/guest-reception-sop'
  const splash = (customerId: DizevId, more: object) => withQuery(`${pages}/splash`, { id: tavoId, customerId, type: 3, ...more })
  const ask = (type: CustomerEvent['type'], redirectUrl: string, { todoId, showIgnore }: Asked) => show({ type, target: { production: 'dizev', redirectUrl }, todoId, showIgnore })

  async function startNew(asked: Asked) {
    const next = await fetchSopStageApi({ tavoId })
    if (!succeeded(next))
      return
    const { stage = 0, bizId } = next.data ?? {}
    if (bizId)
      ask('research-customer', splash(asked.customerId, { stage, visitId: bizId }), asked)
    else
      toast('无需盘客')
  }

  function goOn({ id, stage, visitId }: Procedure, asked: Asked) {
    const record = withQuery(`${pages}/record`, { id, tavoId })
    const at = { sopId: id, visitId }
    if (stage === 1)
      ask('continue-reception', splash(asked.customerId, { stage: 2, ...at }), asked)
    else if (stage === 2)
      ask('continue-reception', record, asked)
    else if (stage === 3)
      ask('summary-finish', record, asked)
    else
      ask('research-customer', splash(asked.customerId, { stage: 1, ...at }), asked)
  }

  async function start(asked: Asked) {
    const last = await fetchLastDizevSopApi({ tavoId, type: 3 })
    if (!succeeded(last))
      return
    const isOver = !last.data || (last.data.stage === 3 && last.data.status === FINISHED)
    await (isOver ? startNew(asked) : goOn(last.data!, asked))
  }

  /** Tells of a summary that nobody has looked at yet. */
  async function showSummary(customerId: DizevId) {
    const last = await fetchLastDizevSopApi({ tavoId, type: 3 })
    if (succeeded(last) && last.data?.stage === 3 && last.data.status === SUMMARISED)
      goOn(last.data, { customerId, showIgnore: true })
    return succeeded(last)
  }

  return { start, showSummary }
}
