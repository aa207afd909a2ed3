import type { GroupedVisit } from '@/api/visit'

/** Visits under a hint that says why they are shown. */
export interface VisitGroup { text: string, cardInfos: GroupedVisit[] }
