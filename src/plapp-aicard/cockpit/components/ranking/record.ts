import type { SearchItem } from '../searchItem'
import type { Period } from '@/api/cockpit'
import { navigate, useQuery } from '@/kit/pages'
import { readJson } from '@/utils/msg'
import { cockpitParams } from '../searchItem'

/** Filters beyond those in the cockpit's bar. An empty text means all. */
export interface Narrowing {
  targetTeamIds?: string[]
  targetUserIds?: string[]
  modelCategory?: string
  modelId?: string
  dimensionId?: string
  speechId?: string
}

/** The filter and the title that a card hands to the page behind it. */
export interface RankRecord extends SearchItem, Narrowing {
  title: string
  cusStatus?: string
}

export type RankQuery = Period & Narrowing

const narrowings: (keyof Narrowing)[] = ['targetTeamIds', 'targetUserIds', 'modelCategory', 'modelId', 'dimensionId', 'speechId']

/** The record as parameters for the server, without empty ones. Ids come as numbers and as texts. */
export function rankQuery(record: SearchItem & Narrowing): RankQuery {
  const given = narrowings.filter(key => String(record[key] ?? ''))
  return { ...cockpitParams(record), ...Object.fromEntries(given.map(key => [key, record[key]])) }
}

const nothing: RankRecord = { teamId: '', startTime: '', endTime: '', timeTypeIndex: '', timeType: '', title: '' }

export const useRecord = (): RankRecord => ({ ...nothing, ...readJson<RankRecord>(useQuery<{ item?: string }>().item) })

export const openPage = (page: string, item: RankRecord) => navigate(`/plapp-aicard/cockpit/${page}`, { item })
