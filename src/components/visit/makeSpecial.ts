import type { SpecialVisit } from '@/api/visit'
import { getRefusalReason, succeeded } from '@/api/endpoint'
import { visitSpecialApi } from '@/api/visit'
import { toast, withLoading } from '@/kit/feedback'
import { whileHere } from '@/kit/pages'
import { confirm } from '../popup/confirm'

const notices: Record<string, [title: string, text: string]> = {
  'started': ['特殊来访审批已发起', '特殊来访已发起审批，等待审批人通过后自动更新审批状态'],
  'APPROVAL-100000': ['来访单正在审批中', '特殊来访正在审批中，请勿重复发起'],
  'APPROVAL-2000001': ['来访单审批发起失败', '审批发起失败，请检查审批人是否正常'],
}

/** "special": the visit is special now. "told": it needs an approval first, or the approval could not be requested; the user has seen a notice. "refused": the server has refused, or did not answer. */
export async function makeSpecial(visitId: string, status: SpecialVisit): Promise<'special' | 'told' | 'refused'> {
  const request = withLoading(visitSpecialApi({ visitId, visitSpecial: true, ...status }), { mask: true })
  const isHere = Boolean(await whileHere(request))
  const reply = await request
  const { code, data } = reply
  const agreed = succeeded(reply)
  const [title, text] = notices[agreed && data === 1 ? 'started' : code] ?? []
  if (title) {
    // A user who has gone on to another page sees a toast instead of a dialog.
    if (isHere)
      confirm({ title, text, cancelText: '', confirmText: '确定' })
    else
      toast(title)
    return 'told'
  }
  if (agreed)
    return 'special'
  toast(getRefusalReason(reply) || '网络开小差～')
  return 'refused'
}
