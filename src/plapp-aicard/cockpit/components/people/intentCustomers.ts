import type { RankQuery } from '../ranking/rankPageParams'
import { intentPageByCus } from '@/api/cockpit'

/** One page of the customers whom the model judges most likely to buy. If the user came from the staff of a team, only the person counts, not the team. */
export function fetchHighIntents({ targetTeamIds, ...query }: RankQuery, page = { page: 1, size: 15 }) {
  return intentPageByCus({ ...query, ...page, intent: 'all', intentLevelAi: 'A' })
}
