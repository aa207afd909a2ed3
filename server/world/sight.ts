import type { Recording } from './recordings'
import type { Me } from './sessions'
import type { Visit } from './visits'
import { fromDate } from '@/utils/date'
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

export const clock = (time: number) => fromDate(time, 'yyyy-MM-dd hh:mm:ss')
export const maskedPhone = (phone: string) => phone.replace(/^(\d{3})\d{4}/, '$1****')

export function pageOf<T>(rows: T[], page: number | string, size: number | string) {
  const [at, count] = [Number(page), Number(size)]
  return { content: rows.slice((at - 1) * count, at * count), total: rows.length, totalPages: Math.ceil(rows.length / count) }
}
