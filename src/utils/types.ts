const knownTypes = ['object', 'array', 'string', 'number', 'null', 'undefined', 'function', 'symbol', 'boolean', 'file']

/** The kind of a value, by its built-in type tag; "unknown" for dates, maps and the like. */
export function getDataType(value: unknown): string {
  const tag = Object.prototype.toString.call(value).slice(8, -1).toLowerCase()
  return knownTypes.includes(tag) ? tag : 'unknown'
}

export const isRecord = (value: unknown): value is Record<string, unknown> => getDataType(value) === 'object'

/** Texts for the codes that the servers send. */
export type Labels = Record<string, string>
