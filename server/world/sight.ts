import type { Recording } from './recordings'
import type { Me } from './sessions'
import type { Visit } from './visits'
import { isManager } from './people'
import { recordings } from './recordings'
import { visits } from './visits'

/** What of the project's receptions a user sees in lists: managers all, consultants those that they took part in. */
export const receives = ({ userId, assistantIds }: Visit, id: string) => userId === id || assistantIds.includes(id)

export const visitsWith = (recordingId: string) => visits.filter(({ recordingIds }) => recordingIds.includes(recordingId))

export const visitsSeenBy = ({ estateId, userId, post }: Me) => visits.filter(visit => visit.estateId === estateId && (isManager(post) || receives(visit, userId)))

export function recordingsSeenBy({ estateId, userId, post }: Me): Recording[] {
  const received = new Set(visits.filter(visit => receives(visit, userId)).flatMap(({ recordingIds }) => recordingIds))
  return recordings
    .filter(recording => recording.estateId === estateId && (isManager(post) || recording.userId === userId || received.has(recording.id)))
    .sort((a, b) => b.startTime - a.startTime)
}
