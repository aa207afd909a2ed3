import type { TavoId } from '@/api/customerDetail'
import { getConsultantInfoApi, getUserAuthorityApi, postApprovalInitiateApi } from '@/api/customerDetail'
import { succeeded } from '@/api/endpoint'
import { toast, withLoading } from '@/kit/feedback'
import { whileHere } from '@/kit/pages'
import { confirm } from '../popup/confirm'

interface Opened { tavoId: TavoId, sourceType?: string, linkToken?: string, collaborateId?: string }

/**
 * Whether the user may change the customer. The server is asked each time, because a colleague may give the right
 * while the page is open. A user without the right can ask the consultant for it.
 */
export function useEditGate({ tavoId, sourceType = 'LIST', linkToken, collaborateId }: Opened) {
  async function apply(collaborateId: string) {
    const consultant = await whileHere(getConsultantInfoApi({ tavoId }))
    if (!consultant)
      return
    const whom = succeeded(consultant) && consultant.data?.name ? `向${consultant.data.name}` : ''
    const agreed = await confirm({ title: '无操作权限', text: `确认${whom}申请编辑权限？`, cancelText: '取消', confirmText: '确认' })
    if (agreed && succeeded(await postApprovalInitiateApi({ collaborateId, authority: 'EDIT' })))
      toast({ title: '已发送申请，请等待审核结果', duration: 3000 })
  }

  return async function mayEdit(): Promise<boolean> {
    const reply = await whileHere(withLoading(getUserAuthorityApi({ sourceType, linkToken, tavoId }), { mask: true }))
    if (!reply)
      return false
    const may = succeeded(reply) && reply.data?.authority === 'EDIT'
    if (succeeded(reply) && !may)
      apply(collaborateId || reply.data?.collaborateId || '')
    return may
  }
}
