import type { FocusPoint } from '@/api/customerCards'
import type { SliceTarget } from '@/components/customer/source'
import type { HitClip } from '@/components/hits/hitClips'
import { reactive } from 'vue'
import { speechDetail } from '@/api/audio'
import { hitClips } from '@/components/hits/hitClips'
import { toast, withLoading } from '@/kit/feedback'
import { whileHere } from '@/kit/pages'
import { getEstateInfoSync } from '@/pl-base/utils/storage'

type Commented = 'guanzhu' | SliceTarget['targetType']

/** The state of `SliceVoicePop`, which plays recorded passages. `estateId` returns the project of the recordings. */
export function useSlices(estateId = () => getEstateInfoSync().id) {
  const slices = reactive({
    visible: false,
    clips: [] as HitClip[],
    target: undefined as { targetType: Commented, targetId: string, targetName: string } | undefined,
  })

  function open(clips: HitClip[], target: typeof slices.target) {
    Object.assign(slices, { clips, target, visible: true })
  }

  /** What the customer said about one point. */
  function openPoint({ id, valueStr, textFragment, beginTime, endTime, audios }: FocusPoint) {
    const [audio] = audios ?? []
    if (!audio?.fileId?.url)
      toast('暂无录音数据')
    const unjudged = { hitId: '', speechId: '', modelId: '', matches: [], feedback: 0, checkStatus: -1 }
    const passage = { ...unjudged, speechName: valueStr, text: textFragment, beginTime, endTime }
    const clip = { ...passage, url: audio?.fileId?.url ?? '', audioId: audio?.id ?? '' }
    open([clip], { targetType: 'guanzhu', targetId: id, targetName: valueStr })
  }

  /** Plays the passages in which a talk point was mentioned. */
  async function openTarget(target: SliceTarget, commented = true) {
    try {
      const { audioIds, targetId } = target
      const passages = { audioIds, estateId: estateId(), speechIdList: [targetId] }
      const ask = async () => audioIds.length ? await speechDetail(passages) ?? [] : []
      const recordings = await whileHere(withLoading(ask, { mask: true }))
      if (!recordings)
        return
      // Without `hitId` the user cannot judge the passages here: that is done on the page of the recording.
      const clips = hitClips(recordings, { hitId: '' })
      if (!clips.length)
        toast('暂无录音数据')
      // Without passages, the user can still read the comments on the talk point.
      if (clips.length || commented)
        open(clips, commented ? target : undefined)
    }
    catch {}
  }

  return { slices, openPoint, openTarget }
}
