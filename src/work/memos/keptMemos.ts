import type { TavoId } from '@/api/customerDetail'
import { getUserAuthorityApi } from '@/api/customerDetail'
import { wasProcessed } from '@/api/endpoint'
import { unsentAfter } from '@/components/unsent'
import { onNetworkChange } from '@/kit/network'
import { MEMO_KEY_PREFIX, useMemo } from './useMemo'

/** Customers whose memo was tried already. If the server has refused it, the next try is after a change of the network, or when the user opens the customer. */
const tried = new Set<string>()
onNetworkChange(() => tried.clear())

/** Asks first whether the user may still edit the customer. If not, the server would refuse the memo each time, with a message that disturbs the user. */
async function send(tavoId: TavoId): Promise<void> {
  const reply = await getUserAuthorityApi({ sourceType: 'LIST', tavoId })
  // The server did not answer. It may be back soon, so the memo is not marked as tried.
  if (!wasProcessed(reply))
    tried.delete(tavoId)
  else if (reply.data?.authority === 'EDIT')
    await useMemo(tavoId, () => true).save()
}

/** Sends memos that could not be saved before the user left the customer's page. */
export function sendUnsentMemos(): void {
  for (const tavoId of unsentAfter(MEMO_KEY_PREFIX).filter(id => !tried.has(id))) {
    tried.add(tavoId)
    send(tavoId)
  }
}
