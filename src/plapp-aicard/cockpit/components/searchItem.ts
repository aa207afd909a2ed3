import type { CockpitCard, Period } from '@/api/cockpit'

/** What the user has chosen in the cockpit's bar. It is also passed to the pages that the cards open. */
export interface SearchItem {
  /** Empty: all teams. */
  teamId: string
  startTime: string
  endTime: string
  /** The index in `periods`, or `CUSTOM`. */
  timeTypeIndex: string
  /** The server's name of the period. Empty for a range that the user has set. */
  timeType: string
}

export interface CardProps { item: CockpitCard, searchItem: SearchItem }

/** Whether a card is about one model, dimension, scene or talk point. */
export const isBound = ({ modelId }: CockpitCard) => !['', '0'].includes(String(modelId ?? ''))

/** The choice as parameters for the server. */
export function cockpitParams({ teamId, startTime, endTime, timeType }: SearchItem): Period {
  return { startTime, endTime, teamIds: teamId ? [teamId] : [], ...timeType && { timeType } }
}

/** A range that the user has set is not compared with the period before it. */
export const isCompared = ({ timeType }: SearchItem) => Boolean(timeType)
