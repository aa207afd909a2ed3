import type { HitClip } from './hitClips'
import type { HitReference } from '@/api/visit'
import { reactive } from 'vue'
import { speechDetail } from '@/api/audio'
import { withLoading } from '@/kit/feedback'
import { useLatest } from '../list/useLatest'
import { hitClips } from './hitClips'

/** What `HitSheet` plays: the stretches behind some references. Without any it opens empty. */
export function useClips() {
  const player = reactive({ visible: false, hits: [] as HitClip[], open })
  const { load } = useLatest((matches: HitReference[]) => speechDetail({ fileIdList: matches.map(({ fileId }) => fileId.id), speechIdList: matches.map(({ speechId }) => speechId) }))

  async function open(matches: HitReference[], named: Partial<HitClip> = {}): Promise<void> {
    const found = matches.length ? await withLoading(load(matches), { mask: true }) : []
    if (found)
      Object.assign(player, { visible: true, hits: hitClips(found, named) })
  }
  return player
}
