import type { VisitTab } from '@/api/customerCards'

/** Stands for all visits together. */
export const ALL = -1

export const orderOf = ({ visitTimes, visitCount }: VisitTab) => visitTimes ?? visitCount ?? ALL

/** Identifies one of a customer's visits. The order alone is not enough: the fifth and all later visits share one. Empty for all visits together. */
export const tabKey = (visit: VisitTab) => orderOf(visit) === ALL ? '' : `${orderOf(visit)} ${visit.visitTime ?? ''}`
