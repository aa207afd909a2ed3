import type { NewRemark, Remark, RemarkThread } from '@/api/recording'
import { computed, reactive } from 'vue'
import { succeeded } from '@/api/endpoint'
import { commentaryDetailInfo, commentarySave, commentaryTextList } from '@/api/recording'
import { useLatest } from '@/components/list/useLatest'
import { getUserInfoSync } from '@/pl-base/utils/storage'

/** A sentence of the recording that a remark is about. */
export interface Quote extends Pick<RemarkThread, 'text' | 'startTime' | 'endTime'> { name: string }

export interface Talk extends RemarkThread { remarks: Remark[] }

/** What a talk is about. */
const [WHOLE, SENTENCE] = [1, 2] as const

/** The remarks of colleagues on a recording. */
export function useRemarks(audioId: string) {
  const { data, load, loading, error } = useLatest(async () => {
    const { commentaryList = [], commentaryNum: count = 0 } = await commentaryTextList({ audioId })
    const talks = await Promise.all(commentaryList.map(async (thread): Promise<Talk> => {
      const remarks = await commentaryDetailInfo({ commentaryId: thread.commentaryId }).catch(() => [])
      return { ...thread, remarks }
    }))
    return { talks, count }
  })
  const talks = computed(() => data.value?.talks ?? [])
  /** Without a quote, returns the talk about the whole recording. */
  function findTalk(quote?: Quote): Talk | undefined {
    if (!quote)
      return talks.value.find(({ type }) => type === WHOLE)
    // The same words may be said twice.
    return talks.value.find(({ text, startTime }) => text === quote.text && startTime === quote.startTime)
  }

  /** The earlier remarks decide to which talk the new remark belongs. If they can't be read, nothing is sent. */
  async function send(quote: Quote | undefined, commentaryInfo: NewRemark['commentaryInfo']): Promise<boolean> {
    if (!data.value && !await load())
      return false
    const commentaryId = findTalk(quote)?.commentaryId ?? ''
    const { text, startTime, endTime } = quote && !commentaryId ? quote : { text: '', startTime: 0, endTime: 0 }
    const commentaryText = { audioId, type: quote ? SENTENCE : WHOLE, commentaryId, text, startTime, endTime }
    const isSameRemark = ({ userInfo, text }: Remark) => userInfo.id === getUserInfoSync().id && text === commentaryInfo.text
    const countSame = () => findTalk(quote)?.remarks.filter(isSameRemark).length ?? 0
    const before = countSame()
    const sent = succeeded(await commentarySave({ commentaryText, commentaryInfo }))
    // Also after a failure: the server may have saved the remark, and only its answer was lost.
    await load()
    return sent || countSame() > before
  }

  return reactive({
    talks,
    count: computed(() => data.value?.count),
    loading,
    failure: computed(() => data.value ? undefined : error.value),
    load,
    findTalk,
    send,
  })
}
