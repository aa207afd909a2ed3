import type { Memo, TavoId } from '@/api/customerDetail'
import { reactive, shallowRef } from 'vue'
import { fetchMemoApi, fetchMemoDetailApi, fetchMemoDoneApi } from '@/api/customerDetail'
import { succeeded } from '@/api/endpoint'
import { toast } from '@/kit/feedback'

/** A customer's memo. Nothing is written before the stored one was read, nor while another write runs. */
export function useMemo(tavoId: TavoId) {
  const stored = shallowRef<Partial<Memo>>()
  const draft = reactive({ memo: '', reminderTime: '' })
  let writing = Promise.resolve()

  async function fetch(): Promise<boolean> {
    const reply = await fetchMemoDetailApi({ tavoId })
    if (succeeded(reply))
      stored.value = reply.data ?? {}
    return succeeded(reply)
  }

  async function read() {
    await writing
    if (await fetch())
      Object.assign(draft, { memo: stored.value!.memo ?? '', reminderTime: stored.value!.reminderTime ?? '' })
  }

  async function write() {
    const { memo = '', reminderTime = '', id } = stored.value ?? {}
    const isSame = draft.memo === memo && draft.reminderTime === reminderTime
    if (stored.value && !isSame && succeeded(await fetchMemoApi({ tavoId, ...draft, ...id && { id } })))
      await fetch()
  }

  /** Resolves once the server has what was written so far. */
  const save = () => writing = writing.then(write)

  async function finish(): Promise<boolean> {
    if (!succeeded(await fetchMemoDoneApi({ id: stored.value!.id! })))
      return false
    toast({ title: '已完成', icon: 'success' })
    await fetch()
    return true
  }

  return { stored, draft, read, save, finish }
}
