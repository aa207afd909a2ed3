import type { Memo, TavoId } from '@/api/customerDetail'
import { reactive, ref, shallowRef } from 'vue'
import { fetchMemoApi, fetchMemoDetailApi, fetchMemoDoneApi } from '@/api/customerDetail'
import { succeeded } from '@/api/endpoint'
import { toast } from '@/kit/feedback'

/** A customer's memo. Nothing is written before the stored one was read, nor while another write runs. */
export function useMemo(tavoId: TavoId) {
  const stored = shallowRef<Partial<Memo>>()
  const draft = reactive({ memo: '', reminderTime: '' })
  /** The last change did not reach the server. */
  const refused = ref(false)
  let writing = Promise.resolve()

  function isChanged(): boolean {
    const { memo = '', reminderTime = '' } = stored.value ?? {}
    return Boolean(stored.value) && (draft.memo !== memo || draft.reminderTime !== reminderTime)
  }

  async function fetch(): Promise<boolean> {
    const reply = await fetchMemoDetailApi({ tavoId })
    if (succeeded(reply))
      stored.value = reply.data ?? {}
    return succeeded(reply)
  }

  /** What could not be saved stands as it was left, and is saved now. */
  async function read() {
    await writing
    const isKept = isChanged()
    if (!await fetch())
      return
    if (isKept)
      await save()
    else
      Object.assign(draft, { memo: stored.value!.memo ?? '', reminderTime: stored.value!.reminderTime ?? '' })
  }

  async function write() {
    if (!isChanged())
      return void (refused.value = false)
    const id = stored.value!.id
    refused.value = !succeeded(await fetchMemoApi({ tavoId, ...draft, ...id && { id } }))
    if (!refused.value)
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

  return { stored, draft, refused, read, save, finish }
}
