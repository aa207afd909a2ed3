import type { SpeechTag } from '@/api/visit'
import type { HitClip } from '@/components/hits/hitClips'
import { reactive } from 'vue'
import { fetchNlpSpeechHitListApi, fetchNlpValueHitListApi } from '@/api/visit'
import { hitClips } from '@/components/hits/hitClips'
import { useLatest } from '@/components/list/useLatest'
import { toast, withLoading } from '@/kit/feedback'

interface Wanted {
  /** The user may call the hits valid or invalid. */
  risk?: boolean
  /** A label of the customer, no talk point. */
  label?: boolean
  /** The hit to begin with. */
  first?: string
}

/** What `HitSheet` plays: where a talk point came up. */
export function useHitList() {
  const player = reactive({ visible: false, risk: false, first: '', hits: [] as HitClip[], open })
  const { load } = useLatest(({ matches = [] }: SpeechTag, label: boolean) => {
    const speechIdList = matches.map(({ speechId }) => speechId)
    const ask = label ? fetchNlpValueHitListApi : fetchNlpSpeechHitListApi
    return withLoading(ask({ fileIdList: matches.map(({ fileId }) => fileId.id), speechIdList, portraitValueIdList: speechIdList }))
  })

  async function open(tag: SpeechTag, { risk = false, label = false, first = '' }: Wanted = {}): Promise<void> {
    const recordings = tag.matches?.length ? await load(tag, label) : []
    if (!recordings)
      return
    const hits = hitClips(recordings, { speechName: tag.speechName })
    if (hits.length)
      Object.assign(player, { visible: true, risk, first, hits })
    else
      toast('暂无录音数据')
  }
  return player
}
