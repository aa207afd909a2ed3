/** Talk points that the analysis of a visit has missed. Consultants report them to the makers of the models. */
export interface MissedPoints { visitId: string, userId: string, speechIds: string[], text: string }

export const missedPoints: MissedPoints[] = []
