/** What consultants say that the analysis of a visit has missed; the makers of the models read it. */
export interface MissedPoints { visitId: string, userId: string, speechIds: string[], text: string }

export const missedPoints: MissedPoints[] = []
