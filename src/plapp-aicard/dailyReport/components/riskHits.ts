import type { RiskGroup } from '@/api/report'
import { fetchHits } from '@/components/hits/hitClips'

/** The passages in which risks came up, in one visit or in a whole report. */
export const riskHits = async (groups: Promise<RiskGroup[] | null>) => fetchHits((await groups)?.flatMap(({ matches = [] }) => matches))
