import type { ThirdId } from '@/api/customerDetail'
import { system } from '@/kit/device'
import { toast } from '@/kit/feedback'
import { queryText } from '@/kit/query'
import { corvaneAppSchemaJump } from '@/pl-base/utils/appSchema'

/** The customer's pages in the sister app: what was agreed, and who they are. */
export function openInSisterApp(pathType: 'follow' | 'detail', oppId: ThirdId) {
  if (system.platform === 'web')
    toast('请在手机App中操作')
  return corvaneAppSchemaJump({ schema: `pellow://?${queryText({ pathType, oppId })}` })
}
