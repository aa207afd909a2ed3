import type { TavoId } from '@/api/customerDetail'
import { fetchMemoApi, fetchMemoDetailApi } from '@/api/customerDetail'
import { succeeded } from '@/api/endpoint'

/** A customer has only one memo. What the user has written there is kept, and the new text is added below. If the memo already contains the new text, or an `earlier` version of it, that is removed. */
export async function addMemo(tavoId: TavoId, text: string, reminderTime: string, earlier = ''): Promise<boolean> {
  const stored = await fetchMemoDetailApi({ tavoId })
  if (!succeeded(stored))
    return false
  const { memo = '', id } = stored.data ?? {}
  const others = [earlier, text].filter(Boolean).reduce((rest, added) => rest.replace(`\n${added}\n`, '\n'), `\n${memo ?? ''}\n`).trim()
  const kept = text.includes(others) ? '' : others
  return succeeded(await fetchMemoApi({ tavoId, memo: [kept, text].filter(Boolean).join('\n'), reminderTime, ...id && { id } }))
}
