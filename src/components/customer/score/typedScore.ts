/** Cleans a score while the user types it: only digits and points remain, and at most 100. */
export const cleanScore = (typed: string) => Number(typed) > 100 ? '100' : typed.replace(/[^\d.]/g, '')

export const isValidScore = (typed: string) => /^\d{1,3}(?:\.\d+)?$/.test(typed) && Number(typed) <= 100
