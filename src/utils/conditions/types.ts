export type Value = string | number

/** What a field asks for: 1 one option, 2 several, 3 and 4 text, 5 a period, 6 a range of numbers, 7 a number, -1 a whole group. */
export type FieldFormat = 1 | 2 | 3 | 4 | 5 | 6 | 7 | -1

export interface Option { value: Value, name: string }

/** A field of the customers that a condition can ask about. */
export interface ConditionField {
  filedCode: string
  filedName: string
  fieldFormat: FieldFormat
  values?: Option[]
  /** The field also takes an answer in the user's own words. */
  supportOther?: boolean
}

/** One condition. Servers and older records call its field by either of two names. */
export interface Condition {
  fieldCode?: string
  filedCode?: string
  fieldName?: string
  filed?: string
  fieldFormat: FieldFormat
  values: Value[]
  /** The user has chosen "other". In a saved condition only this tells so, not `values`. */
  supportOther?: boolean
  otherContent?: string
  /** The chosen options in words. */
  descVal?: string
  /** Chosen among customers who were filtered before: both conditions hold, also on the same field. */
  narrows?: true
}

export interface Conditions {
  groupIds: string[]
  conditions: Condition[]
  groupName?: string
}

export const OTHER = 'other'
/** Asks for those of whom nothing is known. */
export const UNKNOWN = 'unknown'
