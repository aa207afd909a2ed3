import type { TavoId } from '@/api/customerDetail'
import { fetchMemoApi, fetchMemoDetailApi } from '@/api/customerDetail'
import { succeeded } from '@/api/endpoint'

/** A customer has one memo: what still waits there stays, but for an `earlier` form of the text, and the new one follows. */
export async function addMemo(tavoId: TavoId, text: string, reminderTime: string, earlier = ''): Promise<boolean> {
  const stored = await fetchMemoDetailApi({ tavoId })
  if (!succeeded(stored))
    return false
  const { memo = '', done = 0, id } = stored.data ?? {}
  const others = (memo ?? '').replace(earlier, '').trim()
  const waiting = done || text.includes(others) ? '' : others
  return succeeded(await fetchMemoApi({ tavoId, memo: [waiting, text].filter(Boolean).join('\n'), reminderTime, ...id && { id } }))
}
