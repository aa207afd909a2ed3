import type { VisitTab } from '@/api/customerCards'

/** Stands for all visits together. */
export const ALL = -1

export const orderOf = ({ visitTimes, visitCount }: VisitTab) => visitTimes ?? visitCount ?? ALL

/** Tells a customer's visits apart: the fifth and all later ones have one order. Empty for all together. */
export const tabKey = (visit: VisitTab) => orderOf(visit) === ALL ? '' : `${orderOf(visit)} ${visit.visitTime ?? ''}`
