import { formatTime } from '@/utils/date'
import { isRecord } from '@/utils/types'

/** Whether a guide is due, for a user or for each project. `true`: it is due; `false`: never again; `validityTime`: the time from which it is due again. */
type DueFlag = boolean | { validityTime: string }
export type GuideFlag = DueFlag | Record<string, DueFlag>

export interface GuideTerms {
  /** The guide is shown again after this many ms; 0: never. */
  validityTime: number
  /** Set when each project has a flag of its own. */
  project?: string
}

function flagOf(stored: unknown, { project }: GuideTerms): unknown {
  if (project === undefined)
    return stored ?? true
  return isRecord(stored) ? stored[project] ?? true : true
}

export function isGuideDue(stored: unknown, terms: GuideTerms, now = new Date()): boolean {
  const flag = flagOf(stored, terms)
  if (!terms.validityTime)
    return flag === true || isRecord(flag)
  return !isRecord(flag) || !flag.validityTime || formatTime(now) > String(flag.validityTime)
}

/** What to store once the guide has been seen to its end. */
export function getSeenFlag(stored: unknown, { validityTime, project }: GuideTerms, now = Date.now()): GuideFlag {
  const seen: DueFlag = validityTime ? { validityTime: formatTime(new Date(now + validityTime)) } : false
  if (project === undefined)
    return seen
  const { validityTime: _, ...projects } = isRecord(stored) ? stored as Record<string, DueFlag> : {}
  return { ...projects, [project]: seen }
}
