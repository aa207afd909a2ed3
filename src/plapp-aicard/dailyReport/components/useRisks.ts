import type { RiskGroup } from '@/api/report'
import { useClips } from '@/components/hits/useClips'
import { useLatest } from '@/components/list/useLatest'
import { withLoading } from '@/kit/feedback'

/** Plays where risks came up: in one visit, or in a whole report. */
export function useRisks() {
  const player = useClips()
  const { load } = useLatest(async (request: () => Promise<RiskGroup[] | null>) => await request() ?? [])

  async function hear(request: () => Promise<RiskGroup[] | null>): Promise<void> {
    const groups = await withLoading(load(request), { mask: true })
    if (groups)
      await player.open(groups.flatMap(({ matches = [] }) => matches))
  }
  return { player, hear }
}
