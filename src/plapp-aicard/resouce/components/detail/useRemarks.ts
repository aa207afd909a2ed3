import type { Remark, RemarkThread } from '@/api/recording'
import { computed, reactive } from 'vue'
import { succeeded } from '@/api/endpoint'
import { commentaryDetailInfo, commentarySave, commentaryTextList } from '@/api/recording'
import { useLatest } from '@/components/list/useLatest'

/** A sentence that is spoken about. */
export interface Quote extends Pick<RemarkThread, 'text' | 'startTime' | 'endTime'> { name: string }

export interface Talk extends RemarkThread { remarks: Remark[] }

/** What a talk is about. */
const [WHOLE, SENTENCE] = [1, 2] as const

/** What colleagues say about a recording. */
export function useRemarks(audioId: () => string) {
  const { data, load, loading, error } = useLatest(async () => {
    const own = audioId()
    const { commentaryList = [], commentaryNum = 0 } = await commentaryTextList({ audioId: own })
    const talks = await Promise.all(commentaryList.map(async (thread): Promise<Talk> => {
      const remarks = await commentaryDetailInfo({ commentaryId: thread.commentaryId }).catch(() => [])
      return { ...thread, remarks }
    }))
    return { own, talks, count: commentaryNum }
  })
  /** Those of a recording that was shown before count for nothing. */
  const known = computed(() => data.value?.own === audioId() ? data.value : undefined)
  const talks = computed(() => known.value?.talks ?? [])
  /** Without a quote the one about the whole recording. */
  function talkAbout(quote?: Quote): Talk | undefined {
    if (!quote)
      return talks.value.find(({ type }) => type === WHOLE)
    // The same words may be said twice.
    return talks.value.find(({ text, startTime }) => text === quote.text && startTime === quote.startTime)
  }

  /** What was said before decides where a remark belongs: without it nothing is sent. */
  async function send(quote: Quote | undefined, commentaryInfo: { toUserId: string, text: string }): Promise<boolean> {
    if (!known.value && !await load())
      return false
    const commentaryId = talkAbout(quote)?.commentaryId ?? ''
    const { text, startTime, endTime } = quote && !commentaryId ? quote : { text: '', startTime: 0, endTime: 0 }
    const commentaryText = { audioId: audioId(), type: quote ? SENTENCE : WHOLE, commentaryId, text, startTime, endTime }
    const sent = succeeded(await commentarySave({ commentaryText, commentaryInfo }))
    if (sent)
      await load()
    return sent
  }

  return reactive({
    talks,
    count: computed(() => known.value?.count ?? 0),
    loading,
    failure: computed(() => known.value ? undefined : error.value),
    load,
    talkAbout,
    send,
  })
}
