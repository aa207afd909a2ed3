import type { HitClip } from './hitClips'
import type { RecordingHits } from '@/api/audio'
import { reactive } from 'vue'
import { toast, withLoading } from '@/kit/feedback'
import { whileHere } from '@/kit/pages'
import { readBadgeRights } from '@/pl-base/session/badgeRights'
import { useLatest } from '../list/useLatest'
import { hitClips } from './hitClips'

export interface HitOptions {
  /** Replaces fields of each hit, such as the title. */
  override?: Partial<HitClip>
  /** Users with the right to do so can mark these hits as valid or invalid. */
  risk?: boolean
  /** The hit to begin with. */
  first?: string
}

/** Loads hits and opens them in `HitSheet`. If there are none, a toast says so; with `opensEmpty` the sheet opens all the same. */
export function useHitPlayer({ opensEmpty = false } = {}) {
  const player = reactive({ visible: false, risk: false, first: '', hits: [] as HitClip[], open })
  const { load } = useLatest(async (ask: () => Promise<RecordingHits[] | null>, risk: boolean) => {
    const [recordings] = await Promise.all([ask(), risk && readBadgeRights()])
    return recordings ?? []
  })

  async function open(ask: () => Promise<RecordingHits[] | null>, { override, risk = false, first = '' }: HitOptions = {}): Promise<void> {
    const recordings = await whileHere(withLoading(load(ask, risk), { mask: true }))
    const hits = recordings && hitClips(recordings, override)
    if (hits?.length || (hits && opensEmpty))
      Object.assign(player, { visible: true, risk, first, hits })
    else if (hits)
      toast('暂无录音数据')
  }
  return player
}
