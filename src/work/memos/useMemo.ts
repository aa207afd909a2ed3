import type { MemoWords, UnsentMemo } from './memoWords'
import type { Memo, TavoId } from '@/api/customerDetail'
import { reactive, ref, shallowRef } from 'vue'
import { fetchMemoApi, fetchMemoDetailApi, fetchMemoDoneApi } from '@/api/customerDetail'
import { succeeded } from '@/api/endpoint'
import { unsent } from '@/components/unsent'
import { toast } from '@/kit/feedback'
import { workplace } from '@/pl-base/utils/storage'
import { isSame, merged, wordsOf } from './memoWords'

export const KEPT = 'memo_'

/** What is asked about a customer's memo goes one after another, from whichever page. */
const turns = new Map<TavoId, Promise<unknown>>()

/** A customer's memo. What is written stays on the phone until the server has it, and goes there only on top of what the server has by then. */
export function useMemo(tavoId: TavoId, mayWrite: () => boolean) {
  const kept = unsent<UnsentMemo>(KEPT + tavoId)
  const home = workplace()
  const stored = shallowRef<Partial<Memo>>()
  const draft = reactive(wordsOf())
  /** The last change did not reach the server. */
  const refused = ref(mayWrite() && Boolean(kept.read()))
  /** Why the memo could not be read. */
  const error = shallowRef<unknown>()
  const inTurn = <T>(task: () => Promise<T>) => {
    const turn = (turns.get(tavoId) ?? Promise.resolve()).then(task)
    turns.set(tavoId, turn)
    return turn
  }

  async function fetch(): Promise<boolean> {
    const reply = await fetchMemoDetailApi({ tavoId })
    const isRead = succeeded(reply)
    error.value = isRead ? undefined : reply
    if (isRead)
      stored.value = reply.data ?? {}
    return isRead
  }

  /** Reads the memo and lays on top of it what was not sent yet. Nobody's words change while they type: if a colleague has written since, both wait. */
  async function catchUp(isTyping = false): Promise<boolean> {
    if (!await fetch())
      return false
    const now = wordsOf(stored.value)
    const left = mayWrite() ? kept.read() : undefined
    const words = left ? merged(left, now) : now
    if (isTyping && !isSame(words, draft))
      return false
    Object.assign(draft, words)
    if (left)
      kept.keep({ own: { ...draft }, before: now })
    return true
  }

  async function write(isTyping = false): Promise<void> {
    // A notice has led the user to another company: it goes when they are back.
    if (workplace() !== home)
      return void (refused.value = true)
    if (!mayWrite())
      return
    if (kept.read() && !await catchUp(isTyping))
      return void (refused.value = true)
    const left = kept.read()
    if (!left || isSame(left.own, left.before)) {
      kept.drop()
      return void (refused.value = false)
    }
    const { own } = left
    kept.keep({ ...left, tried: own })
    refused.value = !succeeded(await fetchMemoApi({ tavoId, ...own, ...stored.value?.id && { id: stored.value.id } }))
    if (refused.value)
      return
    stored.value = { ...stored.value, ...own }
    // What was typed meanwhile goes with the next save.
    const since = kept.read()
    if (since && !isSame(since.own, own))
      return kept.keep({ own: since.own, before: own })
    kept.drop()
    await fetch()
  }

  /** Resolves once the server has what was written so far. */
  const save = (isTyping = false) => inTurn(() => write(isTyping))

  return {
    stored,
    draft,
    refused,
    error,
    save,
    change(words: Partial<MemoWords>) {
      // Where nothing is kept, the server has what stands here: this window has sent it, or another one.
      const before = { ...draft }
      Object.assign(draft, words)
      kept.keep({ before, ...kept.read(), own: { ...draft } })
    },
    async read() {
      if (await inTurn(() => catchUp()))
        await save()
    },
    async finish(): Promise<boolean> {
      if (!succeeded(await fetchMemoDoneApi({ id: stored.value!.id! })))
        return false
      toast({ title: '已完成', icon: 'success' })
      await fetch()
      return true
    },
  }
}
