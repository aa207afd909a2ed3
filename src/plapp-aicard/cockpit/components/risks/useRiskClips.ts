import type { HitClip } from '@/components/hits/hitClips'
import { ref, shallowRef } from 'vue'
import { speechDetail } from '@/api/audio'
import { hitClips } from '@/components/hits/hitClips'
import { withLoading } from '@/kit/feedback'
import { readBadgeRights } from '@/pl-base/session/badgeRights'
import { logFailure } from '@/pl-base/utils/log'

/** Where risk points were touched, to be heard and, with the right to it, judged. */
export function useRiskClips() {
  const clips = shallowRef<HitClip[]>([])
  const visible = ref(false)

  /** `named`: what the list knows better than the answer. */
  async function play(hitIds: () => Promise<string[]>, named: Partial<HitClip>) {
    try {
      const [recordings] = await withLoading(() => Promise.all([hitIds().then(hitIdList => speechDetail({ hitIdList })), readBadgeRights()]), { mask: true })
      clips.value = hitClips(recordings ?? [], named)
      visible.value = true
    }
    catch (error) {
      logFailure('speechDetail', error)
    }
  }

  return { clips, visible, play }
}
