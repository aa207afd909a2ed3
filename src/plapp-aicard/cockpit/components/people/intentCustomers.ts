import type { RankQuery } from '../ranking/rankPageParams'
import { intentPageByCus } from '@/api/cockpit'

/** One page of the customers whom the model judges most likely to buy. */
export const fetchHighIntents = (query: RankQuery, page = { page: 1, size: 15 }) => intentPageByCus({ ...query, ...page, intent: 'all', intentLevelAi: 'A' })
