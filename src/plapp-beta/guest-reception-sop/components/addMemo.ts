import type { TavoId } from '@/api/customerDetail'
import { fetchMemoApi, fetchMemoDetailApi } from '@/api/customerDetail'
import { succeeded } from '@/api/endpoint'

/** A customer has one memo: what still waits there stays, and the new text follows. */
export async function addMemo(tavoId: TavoId, text: string, reminderTime: string): Promise<boolean> {
  const stored = await fetchMemoDetailApi({ tavoId })
  if (!succeeded(stored))
    return false
  const { memo = '', done = 0, id } = stored.data ?? {}
  const waiting = done || text.includes(memo) ? '' : memo
  return succeeded(await fetchMemoApi({ tavoId, memo: [waiting, text].filter(Boolean).join('\n'), reminderTime, ...id && { id } }))
}
