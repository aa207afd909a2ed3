import { getDataType } from './types'

/** Like `getDataType`, but undefined for symbols, files, dates and other special objects. */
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

/** The ticked entries after a tap on `entry`: the tap ticks it, or unticks it if it was ticked. */
export function toggled<Entry>(ticked: Entry[], entry: Entry): Entry[] {
  return ticked.includes(entry) ? ticked.filter(other => other !== entry) : [...ticked, entry]
}

/** Servers may leave out a part of a row, such as its customer. An empty object is put in its place, so that the row can be shown. */
export function fillMissingParts<Row extends object>(rows: Row[] | null | undefined, ...parts: (keyof Row)[]): Row[] {
  const empty = Object.fromEntries(parts.map(part => [part, {}]))
  return (rows ?? []).map(row => ({ ...empty, ...row }))
}
