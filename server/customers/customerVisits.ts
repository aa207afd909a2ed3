import type { Visit } from '../visits/visits'
import type { Customer } from './customers'
import type { VisitTab } from '@/api/customerCards'
import { lookup } from '../core/lookup'
import { formatTimestamp } from '../core/texts'
import { visits } from '../visits/visits'

const visitsOf = lookup(visits, ({ customerId }) => [customerId])
/** A customer's visits, the first one first. */
export const visitsBy = ({ id }: Customer) => visitsOf(id).toReversed()
export const recordingIdsBy = (customer: Customer) => visitsBy(customer).flatMap(({ recordingIds }) => recordingIds)

/** The number of a visit as the app gets it: 1 to 5, where 5 stands for the fifth and all later visits. */
export const visitStatusOf = (order: number) => Math.min(order, 5)

/** Some reception rooms have a camera. */
const isFilmed = ({ id }: Visit) => Number(id) % 3 === 0

export function tabOf(visit: Visit) {
  return {
    visitTimes: visitStatusOf(visit.order),
    visitCount: visitStatusOf(visit.order),
    visitTime: formatTimestamp(visit.startTime),
    visitSpecial: Boolean(visit.special),
    audioCount: visit.recordingIds.length,
    hasVideo: isFilmed(visit),
    audioIds: visit.recordingIds,
  } satisfies VisitTab
}

export const allVisits = { visitTimes: -1, visitTime: '', visitSpecial: false, audioCount: 0, hasVideo: false, audioIds: [] } satisfies VisitTab
