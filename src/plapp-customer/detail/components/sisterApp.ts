import type { ThirdId } from '@/api/customerDetail'
import { queryText } from '@/kit/query'
import { corvaneAppSchemaJump } from '@/pl-base/utils/appSchema'

/** The customer's pages in the sister app: what was agreed, and who they are. */
export function openInSisterApp(pathType: 'follow' | 'detail', oppId: ThirdId) {
  return corvaneAppSchemaJump({ schema: `pellow://?${queryText({ pathType, oppId })}` })
}

export const backToSisterApp = () => corvaneAppSchemaJump({ schema: 'pellow://' })
