/** Servers write a yes as true, 1 or "1"; all else is a no, a missing value too. */
export const isTrue = (flag: unknown): boolean => flag === true || flag === 1 || flag === '1' || flag === 'true'
