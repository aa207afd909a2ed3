import type { Remark, RemarkThread } from '@/api/recording'
import { computed, reactive } from 'vue'
import { succeeded } from '@/api/endpoint'
import { commentaryDetailInfo, commentarySave, commentaryTextList } from '@/api/recording'
import { useLatest } from '@/components/list/useLatest'
import { getUserInfoSync } from '@/pl-base/utils/storage'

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
  function talkAbout(quote?: Quote, among = talks.value): Talk | undefined {
    if (!quote)
      return among.find(({ type }) => type === WHOLE)
    // The same words may be said twice.
    return among.find(({ text, startTime }) => text === quote.text && startTime === quote.startTime)
  }

  /** What was said before decides where a remark belongs: without it nothing is sent. By then another recording may be on show. */
  async function send(quote: Quote | undefined, commentaryInfo: { toUserId: string, text: string }): Promise<boolean> {
    const said = known.value ?? await load()
    if (!said)
      return false
    const commentaryId = talkAbout(quote, said.talks)?.commentaryId ?? ''
    const { text, startTime, endTime } = quote && !commentaryId ? quote : { text: '', startTime: 0, endTime: 0 }
    const commentaryText = { audioId: said.own, type: quote ? SENTENCE : WHOLE, commentaryId, text, startTime, endTime }
    const sent = succeeded(await commentarySave({ commentaryText, commentaryInfo }))
    // Also when it failed: it may be there, and only the answer lost.
    const now = await load()
    const isIt = (remark: Remark) => remark.userInfo.id === getUserInfoSync().id && remark.text === commentaryInfo.text
    const timesIn = (among: Talk[]) => talkAbout(quote, among)?.remarks.filter(isIt).length ?? 0
    return sent || timesIn(now?.talks ?? []) > timesIn(said.talks)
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
