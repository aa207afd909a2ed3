/** Servers send a yes as true, "true", 1 or "1". Every other value means no, also a missing one. */
export const isTrue = (flag: unknown): boolean => flag === true || flag === 1 || flag === '1' || flag === 'true'
