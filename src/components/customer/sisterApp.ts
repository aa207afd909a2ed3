import type { ThirdId } from '@/api/customerDetail'
import { system } from '@/kit/device'
import { toast } from '@/kit/feedback'
import { queryText } from '@/kit/query'
import { corvaneAppSchemaJump } from '@/pl-base/utils/appSchema'

export function openSisterApp(schema = 'pellow://') {
  if (system.platform === 'web')
    toast('请在手机App中操作')
  return corvaneAppSchemaJump({ schema })
}

/** The customer's pages there: what was agreed, and who they are. */
export const openInSisterApp = (pathType: 'follow' | 'detail', oppId: ThirdId) => openSisterApp(`pellow://?${queryText({ pathType, oppId })}`)
