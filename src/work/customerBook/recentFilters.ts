import type { FilterStep } from './filterHistory'
import { get, set } from '@/kit/storage'
import { getWorkplaceKey, persistPrefix } from '@/pl-base/utils/storage'

export interface RecentFilter { time: number, params: FilterStep }

const MOST_RECENT = 20
const recentKey = () => `${persistPrefix}${getWorkplaceKey()}_AI_CUSTOMER_RECENT_FILTER`

/** The newest first. */
export const getRecentFilters = () => get<RecentFilter[]>(recentKey()) ?? []
export function saveRecentFilters(params: FilterStep): void {
  set(recentKey(), [{ time: Date.now(), params }, ...getRecentFilters()].slice(0, MOST_RECENT))
}
