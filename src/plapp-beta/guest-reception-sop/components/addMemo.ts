import type { TavoId } from '@/api/customerDetail'
import { fetchMemoApi, fetchMemoDetailApi } from '@/api/customerDetail'
import { succeeded } from '@/api/endpoint'

/** A customer has only one memo. Unless it is done, its text is kept, and the new text is added below. An `earlier` version of the new text is removed. */
export async function addMemo(tavoId: TavoId, text: string, reminderTime: string, earlier = ''): Promise<boolean> {
  const stored = await fetchMemoDetailApi({ tavoId })
  if (!succeeded(stored))
    return false
  const { memo = '', done = 0, id } = stored.data ?? {}
  const others = (memo ?? '').replace(earlier, '').trim()
  const waiting = done || text.includes(others) ? '' : others
  return succeeded(await fetchMemoApi({ tavoId, memo: [waiting, text].filter(Boolean).join('\n'), reminderTime, ...id && { id } }))
}
