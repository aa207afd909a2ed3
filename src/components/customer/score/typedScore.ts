/** What stays of a score while it is typed: digits and points, never more than 100. */
export const cleanScore = (typed: string) => Number(typed) > 100 ? '100' : typed.replace(/[^\d.]/g, '')

export const isValidScore = (typed: string) => /^\d{1,3}(?:\.\d+)?$/.test(typed) && Number(typed) <= 100
