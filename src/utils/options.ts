import { getDataType, isRecord } from './types'

export interface OptionRule {
  type: string | string[]
  default: unknown
  /** Allowed values; without them any value of the type will do. */
  optional?: readonly unknown[]
  /** False: a caller's value is never taken. */
  update?: false
}

export const refusedOptions = { code: -1, msg: '传入参数不正确', data: {} }

/**
 * Reads a caller's options by a schema: what is missing, of another type or not
 * allowed becomes the default, what the schema does not name is dropped.
 */
export function readOptions<T>(schema: Record<keyof T, OptionRule>, given: unknown): T | null {
  if (!isRecord(given))
    return null
  const read = Object.entries<OptionRule>(schema).map(([name, rule]) => {
    const value = given[name]
    const taken = rule.update !== false
      && [rule.type].flat().includes(getDataType(value))
      && (rule.optional?.includes(value) ?? true)
    return [name, taken ? value : rule.default]
  })
  return Object.fromEntries(read) as T
}
