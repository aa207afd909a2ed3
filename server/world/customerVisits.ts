import type { Customer } from './customers'
import type { Visit } from './visits'
import type { VisitTab } from '@/api/customerCards'
import { clock } from '../texts'
import { visits } from './visits'

/** A customer's visits, the first one first. */
export const visitsBy = ({ id }: Customer) => visits.filter(({ customerId }) => customerId === id).reverse()

/** Some reception rooms have a camera. */
const isFilmed = ({ id }: Visit) => Number(id) % 3 === 0

export function tabOf(visit: Visit): VisitTab {
  return {
    visitTime: clock(visit.startTime),
    visitSpecial: Boolean(visit.special),
    audioCount: visit.recordingIds.length,
    hasVideo: isFilmed(visit),
    audioIds: visit.recordingIds,
  }
}

export const allVisits: VisitTab = { visitTime: '', visitSpecial: false, audioCount: 0, hasVideo: false, audioIds: [] }
