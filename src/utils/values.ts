import { getDataType } from './types'

/** Narrower than `getDataType`: dates, symbols, files and the like have no name. */
export function type(value: unknown): string | undefined {
  const kind = getDataType(value)
  return ['unknown', 'symbol', 'file'].includes(kind) ? undefined : kind
}

const is = (kind: string) => (value: unknown) => type(value) === kind
export const isObject = is('object')
export const isArray = is('array')
export const isFunction = is('function')
export const isBoolean = is('boolean')
export const isNull = is('null')
export const isString = is('string')
export const isUndefined = is('undefined')
export const isValue = (value: unknown) => value !== null && value !== undefined

/** A rate in percent; a dash where there was nothing to measure. */
export const rateText = (rate?: number | null) => isValue(rate) ? `${rate}%` : '-'

/** A tap ticks an entry, the next one takes it out again. */
export function toggled<Entry>(ticked: Entry[], entry: Entry): Entry[] {
  return ticked.includes(entry) ? ticked.filter(other => other !== entry) : [...ticked, entry]
}

/** Servers may leave out a part of a row, such as its customer. An empty object takes its place, so that the row can be shown. */
export function fillMissingParts<Row extends object>(rows: Row[] | null | undefined, ...parts: (keyof Row)[]): Row[] {
  const empty = Object.fromEntries(parts.map(part => [part, {}]))
  return (rows ?? []).map(row => ({ ...empty, ...row }))
}
