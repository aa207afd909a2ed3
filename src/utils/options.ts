import { getDataType, isRecord } from './types'

export interface OptionRule {
  type: string | string[]
  default: unknown
  /** Allowed values. Without this list, every value of the type is allowed. */
  allowed?: readonly unknown[]
  /** False: the caller cannot change the default. */
  update?: false
}

export const refusedOptions = { code: -1, msg: '传入参数不正确', data: {} }

/**
 * Reads a caller's options by a schema. An option that is missing, of another type or not allowed gets its default.
 * Options that are not in the schema are dropped.
 */
export function readOptions<T>(schema: Record<keyof T, OptionRule>, input: unknown): T | null {
  if (!isRecord(input))
    return null
  const read = Object.entries<OptionRule>(schema).map(([name, rule]) => {
    const value = input[name]
    const taken = rule.update !== false
      && [rule.type].flat().includes(getDataType(value))
      && (rule.allowed?.includes(value) ?? true)
    return [name, taken ? value : rule.default]
  })
  return Object.fromEntries(read) as T
}
