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
  /** The field also allows an answer in the user's own words. */
  supportOther?: boolean
}

/** One condition. The code and the name of its field are in `fieldCode` and `fieldName`, or in `filedCode` and `filed`. */
export interface Condition {
  fieldCode?: string
  filedCode?: string
  fieldName?: string
  filed?: string
  fieldFormat: FieldFormat
  values: Value[]
  /** The user has chosen "other". In a saved condition, `values` does not contain this option. */
  supportOther?: boolean
  otherContent?: string
  /** The names of the chosen options, joined by "|". */
  descVal?: string
  /** Chosen in a list that was already filtered. A customer must then meet both conditions, even if they are on the same field. */
  narrows?: true
}

export interface Conditions {
  groupIds: string[]
  conditions: Condition[]
  groupName?: string
}

export const OTHER = 'other'
/** Matches customers who have no value in the field. */
export const UNKNOWN = 'unknown'
