import type { Remark, RemarkThread } from '@/api/recording'
import { computed, reactive } from 'vue'
import { succeeded } from '@/api/endpoint'
import { commentaryDetailInfo, commentarySave, commentaryTextList } from '@/api/recording'
import { useLatest } from '@/components/list/useLatest'

/** A sentence that is spoken about. */
export interface Quote extends Pick<RemarkThread, 'text' | 'startTime' | 'endTime'> { name: string }

export interface Talk extends RemarkThread { remarks: Remark[] }

/** What colleagues say about a recording. */
export function useRemarks(audioId: () => string) {
  const { data, load, loading, error } = useLatest(async () => {
    const own = audioId()
    const { commentaryList = [], commentaryNum = 0 } = await commentaryTextList({ audioId: own })
    const entries = await Promise.all(commentaryList.map(({ commentaryId }) => commentaryDetailInfo({ commentaryId }).catch(() => [])))
    return { own, talks: commentaryList.map((thread, at): Talk => ({ ...thread, remarks: entries[at]! })), count: commentaryNum }
  })
  /** Those of a recording that was shown before count for nothing. */
  const known = computed(() => data.value?.own === audioId() ? data.value : undefined)
  const talks = computed(() => known.value?.talks ?? [])
  /** The same words may be said twice. */
  const talkAbout = (quote?: Quote) => talks.value.find(({ type, text, startTime }) => quote ? text === quote.text && startTime === quote.startTime : type === 1)

  /** What was said before decides where a remark belongs: without it nothing is sent. */
  async function send(quote: Quote | undefined, commentaryInfo: { toUserId: string, text: string }): Promise<boolean> {
    if (!known.value && !await load())
      return false
    const commentaryId = talkAbout(quote)?.commentaryId ?? ''
    const { text, startTime, endTime } = quote && !commentaryId ? quote : { text: '', startTime: 0, endTime: 0 }
    const sent = succeeded(await commentarySave({ commentaryText: { audioId: audioId(), type: quote ? 2 : 1, commentaryId, text, startTime, endTime }, commentaryInfo }))
    if (sent)
      await load()
    return sent
  }

  return reactive({ talks, count: computed(() => known.value?.count ?? 0), loading, failure: computed(() => known.value ? undefined : error.value), load, talkAbout, send })
}
