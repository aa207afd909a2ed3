import type { VisitTab } from '@/api/customerCards'

export const ALL_VISITS = -1

export const getVisitNumber = ({ visitTimes, visitCount }: VisitTab) => visitTimes ?? visitCount ?? ALL_VISITS

/** Identifies one of a customer's visits. The number alone is not enough: the fifth and all later visits share one number. Empty for all visits together. */
export const tabKey = (visit: VisitTab) => getVisitNumber(visit) === ALL_VISITS ? '' : `${getVisitNumber(visit)} ${visit.visitTime ?? ''}`
