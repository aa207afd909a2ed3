import type { TavoId } from '@/api/customerDetail'
import { getUserAuthorityApi } from '@/api/customerDetail'
import { isAnswer } from '@/api/endpoint'
import { unsentAfter } from '@/components/unsent'
import { onNetwork } from '@/kit/network'
import { KEPT, useMemo } from './useMemo'

/** What the server refuses waits for its customer to be opened. */
const tried = new Set<string>()
onNetwork(() => tried.clear())

/** Whoever may no longer edit the customer would be refused each time, in the midst of something else. */
async function send(tavoId: TavoId): Promise<void> {
  const reply = await getUserAuthorityApi({ sourceType: 'LIST', tavoId })
  // A server can come back without the network having changed.
  if (!isAnswer(reply))
    tried.delete(tavoId)
  else if (reply.data?.authority === 'EDIT')
    await useMemo(tavoId, () => true).save()
}

/** Sends the memos that could not be saved on their customer's page, which has gone since. */
export function sendKeptMemos(): void {
  for (const tavoId of unsentAfter(KEPT).filter(id => !tried.has(id))) {
    tried.add(tavoId)
    send(tavoId)
  }
}
