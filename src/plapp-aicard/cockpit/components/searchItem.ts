import type { CockpitCard, Period } from '@/api/cockpit'

/** What the user has chosen in the cockpit's bar. The pages behind the cards get it too. */
export interface SearchItem {
  /** Empty: all teams. */
  teamId: string
  startTime: string
  endTime: string
  /** The place among the periods; "5" is a range of the user's own. */
  timeTypeIndex: string
  timeType: string
}

export interface CardProps { item: CockpitCard, searchItem: SearchItem }

/** Whether a card is about one model, dimension, scene or talk point. */
export const isBound = ({ modelId }: CockpitCard) => !['', '0'].includes(String(modelId ?? ''))

/** The choice as parameters for the server. */
export function cockpitParams({ teamId, startTime, endTime, timeType }: SearchItem): Period {
  return { startTime, endTime, teamIds: teamId ? [teamId] : [], ...timeType && { timeType } }
}

/** A range of one's own has no period before it to be compared with. */
export const isCompared = ({ timeTypeIndex }: SearchItem) => timeTypeIndex !== '5'
