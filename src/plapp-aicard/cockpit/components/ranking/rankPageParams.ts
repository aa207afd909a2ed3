import type { SearchItem } from '../searchItem'
import type { Period } from '@/api/cockpit'
import { navigate, useQuery } from '@/kit/pages'
import { readJson } from '@/utils/readJson'
import { cockpitParams } from '../searchItem'

/** Filters in addition to those in the cockpit's bar. An empty text means all. */
export interface RankFilter {
  targetTeamIds?: string[]
  targetUserIds?: string[]
  modelCategory?: string
  modelId?: string
  dimensionId?: string
  speechId?: string
}

/** The filter and the title that a card passes to the page that it opens. */
export interface RankPageParams extends SearchItem, RankFilter {
  title: string
  cusStatus?: string
}

export type RankQuery = Period & RankFilter

const filterKeys: (keyof RankFilter)[] = ['targetTeamIds', 'targetUserIds', 'modelCategory', 'modelId', 'dimensionId', 'speechId']

/** The filter as parameters for the server, without empty fields. */
export function rankQuery(params: SearchItem & RankFilter): RankQuery {
  const setKeys = filterKeys.filter(key => String(params[key] ?? ''))
  return { ...cockpitParams(params), ...Object.fromEntries(setKeys.map(key => [key, params[key]])) }
}

const nothing: RankPageParams = { teamId: '', startTime: '', endTime: '', timeTypeIndex: '', timeType: '', title: '' }

export const useRankPageParams = (): RankPageParams => ({ ...nothing, ...readJson<RankPageParams>(useQuery<{ item?: string }>().item) })

export const openPage = (page: string, item: RankPageParams) => navigate(`/plapp-aicard/cockpit/${page}`, { item })
