import { unsentAfter } from '@/components/unsent'
import { onNetwork } from '@/kit/network'
import { KEPT, useMemo } from './useMemo'

/** What the server refuses waits for its customer to be opened. */
const tried = new Set<string>()
onNetwork(() => tried.clear())

/** Sends the memos that could not be saved on their customer's page, which has gone since. */
export function sendKeptMemos(): void {
  for (const tavoId of unsentAfter(KEPT).filter(id => !tried.has(id))) {
    tried.add(tavoId)
    useMemo(tavoId, () => true).save()
  }
}
