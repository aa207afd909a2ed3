import type { Consultant } from '@/api/customer'
import type { Condition, ConditionField, Value } from '@/utils/conditions'
import { getConsultant } from '@/api/customer'
import { describeOptions, OTHER, valuesWithOther } from '@/utils/conditions'
import { toTimeRange } from '@/utils/day'

/** A field with what was entered for it. */
export interface FormField extends ConditionField {
  /** The chosen options, texts, two days, two bounds or an amount. Empty: nothing entered. */
  defVal: Value[]
  otherContent: string
  /** The condition as it was saved. Undefined once the user has changed the field. */
  saved?: Condition
  /** Set by an earlier page: the user can see the field, but not change it. */
  locked?: boolean
}

const isChoice = ({ fieldFormat }: ConditionField) => fieldFormat === 1 || fieldFormat === 2

export const CONSULTANT = 'user_id'

/** When the consultants can't be read, the form works without them. */
export const fetchConsultants = () => getConsultant().then(found => found ?? [], (): Consultant[] => [])

/** Adds options that the server doesn't send with the field: the project's consultants, and "other" where the user may type their own words. */
export function completeField(field: ConditionField, consultants: Consultant[], { otherConsultants = false } = {}): ConditionField {
  const isConsultant = field.filedCode === CONSULTANT && consultants.length > 0
  const values = isConsultant ? consultants.map(({ id, name }) => ({ value: id, name })) : field.values
  const takesOther = field.supportOther && (!isConsultant || otherConsultants)
  return { ...field, values: takesOther ? [...values ?? [], { value: OTHER, name: '其他' }] : values }
}

const codeOf = ({ fieldCode, filedCode }: Condition) => fieldCode || filedCode

function toFormValues(field: ConditionField, saved: Condition): Value[] {
  if (isChoice(field)) {
    const chosen = valuesWithOther(saved).map(String)
    return (field.values ?? []).map(({ value }) => value).filter(value => chosen.includes(String(value)))
  }
  return field.fieldFormat === 5 ? saved.values.map(time => String(time).slice(0, 10)) : saved.values
}

export function restore(field: ConditionField, conditions: Condition[]): FormField {
  const saved = conditions.findLast(condition => codeOf(condition) === field.filedCode)
  return { ...field, defVal: saved ? toFormValues(field, saved) : [], otherContent: saved?.otherContent ?? '', saved }
}

/** A saved condition may contain more than the options of the form, for example customers whose answer is unknown. */
export function descriptionOf({ defVal, values = [], otherContent, saved }: FormField): string {
  const hasMore = saved && valuesWithOther(saved).length > defVal.length
  return (hasMore && saved.descVal) || describeOptions(defVal, values, otherContent)
}

const isGiven = (value?: Value) => value !== undefined && value !== ''
export const isFilled = ({ defVal, saved }: FormField) => Boolean(saved) || defVal.some(isGiven)

/** What is wrong with the first field that cannot be saved. */
export function problemIn(fields: FormField[]): string | undefined {
  for (const { fieldFormat, defVal: [from, to] } of fields) {
    const isHalf = isGiven(from) !== isGiven(to)
    if (fieldFormat === 5 && isHalf)
      return '请完善时间筛选'
    if (fieldFormat === 6 && isHalf)
      return '请完善区间'
    if (fieldFormat === 6 && Number(from) > Number(to))
      return '区间范围不正确'
  }
}

/** If the user has not changed the field, the saved condition is returned as it was, even if its options are unknown here. */
export function toCondition(field: FormField): Condition {
  const { filedCode, filedName, fieldFormat, defVal, otherContent, saved } = field
  if (saved)
    return saved
  const values = fieldFormat === 5 ? toTimeRange(defVal.map(String)) : defVal.filter(value => value !== OTHER)
  return {
    filedCode,
    filed: filedName,
    fieldFormat,
    values,
    ...isChoice(field) && { descVal: descriptionOf(field) },
    ...defVal.includes(OTHER) && { otherContent, supportOther: true },
  }
}

/** All conditions of a form. `others` are those that no field shows; each of them stays until the user changes the field with the same code. */
export function conditionsOf(fields: FormField[], others: Condition[]): Condition[] {
  const isKept = (other: Condition) => fields.every(({ filedCode, saved }) => saved || filedCode !== codeOf(other))
  return [...others.filter(isKept), ...fields.filter(isFilled).map(toCondition)]
}

// ── Typed numbers ───────────────────────────────────────────────────────────

const MAX_SCORE = 100

/** Scores and percentages end at 100; the area of a home may be larger. */
export const cleanBound = (text: string, name = '') => Number(text) > MAX_SCORE && !name.includes('面积') ? String(MAX_SCORE) : text.replace(/[^\d.]/g, '')

export const isAmount = (text: string) => /^(?:0|[1-9]\d*)(?:\.\d{1,2})?$/.test(text)
export const cleanAmount = (text: string) => text.replace(/[^\d.]/g, '').match(/^\d*(?:\.\d{0,2})?/)![0]
