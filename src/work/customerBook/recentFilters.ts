import type { Entry } from './workspace'
import { get, set } from '@/kit/storage'
import { persistPrefix, workplace } from '@/pl-base/utils/storage'

export interface RecentFilter { time: number, params: Entry }

const MOST_RECENT = 20
const recentKey = () => `${persistPrefix}${workplace()}_AI_CUSTOMER_RECENT_FILTER`

/** The newest first. */
export const getRecentFilters = () => get<RecentFilter[]>(recentKey()) ?? []
export function saveRecentFilters(params: Entry): void {
  set(recentKey(), [{ time: Date.now(), params }, ...getRecentFilters()].slice(0, MOST_RECENT))
}
