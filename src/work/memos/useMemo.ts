import type { MemoWords, UnsentMemo } from './memoWords'
import type { Memo, TavoId } from '@/api/customerDetail'
import { reactive, ref, shallowRef } from 'vue'
import { fetchMemoApi, fetchMemoDetailApi, fetchMemoDoneApi } from '@/api/customerDetail'
import { succeeded } from '@/api/endpoint'
import { unsent } from '@/components/unsent'
import { toast } from '@/kit/feedback'
import { getWriterKey } from '@/pl-base/utils/storage'
import { isSameMemo, mergeMemo, wordsOf } from './memoWords'

export const MEMO_KEY_PREFIX = 'memo_'

/** The last request for each customer's memo. The next one waits for it, also when it comes from another page. */
const turns = new Map<TavoId, Promise<unknown>>()

/** A customer's memo. The user's changes stay on the phone until the server has saved them, and are joined with the server's newest version before they are sent. */
export function useMemo(tavoId: TavoId, mayWrite: () => boolean) {
  const kept = unsent<UnsentMemo>(MEMO_KEY_PREFIX + tavoId)
  const home = getWriterKey()
  const stored = shallowRef<Partial<Memo>>()
  const draft = reactive(wordsOf())
  const hasSaveFailed = ref(mayWrite() && Boolean(kept.read()))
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

  /** Reads the memo and adds the user's unsent changes. If a colleague has changed it while the user types, the text on the screen stays, and both versions are joined later. */
  async function mergeWithServer(isTyping = false): Promise<boolean> {
    if (!await fetch())
      return false
    const now = wordsOf(stored.value)
    const unsentMemo = mayWrite() ? kept.read() : undefined
    const words = unsentMemo ? mergeMemo(unsentMemo, now) : now
    if (isTyping && !isSameMemo(words, draft))
      return false
    Object.assign(draft, words)
    if (unsentMemo)
      kept.keep({ own: { ...draft }, before: now })
    return true
  }

  async function write(isTyping = false): Promise<void> {
    // A notice has led the user to another company. The memo is sent when they are back in this one.
    if (getWriterKey() !== home)
      return void (hasSaveFailed.value = true)
    if (!mayWrite())
      return
    if (kept.read() && !await mergeWithServer(isTyping))
      return void (hasSaveFailed.value = true)
    const unsentMemo = kept.read()
    if (!unsentMemo || isSameMemo(unsentMemo.own, unsentMemo.before)) {
      kept.drop()
      return void (hasSaveFailed.value = false)
    }
    const { own } = unsentMemo
    kept.keep({ ...unsentMemo, tried: own })
    hasSaveFailed.value = !succeeded(await fetchMemoApi({ tavoId, ...own, ...stored.value?.id && { id: stored.value.id } }))
    if (hasSaveFailed.value)
      return
    stored.value = { ...stored.value, ...own }
    // What the user has typed meanwhile is sent with the next save.
    const newerMemo = kept.read()
    if (newerMemo && !isSameMemo(newerMemo.own, own))
      return kept.keep({ own: newerMemo.own, before: own })
    kept.drop()
    await fetch()
  }

  /** Resolves after the attempt to save. `hasSaveFailed` is then true if it has failed. */
  const save = (isTyping = false) => inTurn(() => write(isTyping))

  return {
    stored,
    draft,
    hasSaveFailed,
    error,
    save,
    change(words: Partial<MemoWords>) {
      // If no changes wait to be sent, the text on the screen is what the server has, so the new changes begin from it.
      const before = { ...draft }
      Object.assign(draft, words)
      kept.keep({ before, ...kept.read(), own: { ...draft } })
    },
    async read() {
      if (await inTurn(() => mergeWithServer()))
        await save()
    },
    async finish(): Promise<boolean> {
      if (!succeeded(await fetchMemoDoneApi({ id: stored.value!.id! })))
        return false
      toast({ title: '已完成', icon: 'success' })
      await inTurn(fetch)
      return true
    },
  }
}
