import { OTHER } from './conditions/types'
import { isTrue } from './flag'

/** How a question of an assessment table is answered. Servers use these numbers. */
export const fieldKinds = { one: 1, several: 2, text: 3, percentage: 4, time: 5, link: 6, number: 7 } as const
export type FieldKind = typeof fieldKinds[keyof typeof fieldKinds]

/** One chosen option, or the user's own words for "other". A comma in `value` is part of the answer. */
export interface ValueStruct { valueId: string, value: string, isOther: number }

/** For a choice, `value` and `valueId` join all chosen options with commas, and `valueStructs` lists them. For other questions, `value` is the text. */
export interface FieldAnswer {
  value?: string | number | null
  valueId?: string | null
  valueStructs?: ValueStruct[] | null
}

/** A question with its current answer. */
export interface TableField extends FieldAnswer {
  /** Must not contain a "-". If an answer is missing, the server refuses the table with a code such as "REQUIRED-123", and the app takes this id from the code. */
  fieldId: string
  title: string
  bizValueType: FieldKind
  remark?: string | null
  required?: number | boolean
  options?: { valueId: string, value: string }[] | null
  supportOther?: number | boolean
  /** Sent back to the server unchanged. */
  structured?: number
}

type Question = Pick<TableField, 'bizValueType' | 'options' | 'supportOther'>

export const isChoice = ({ bizValueType }: Pick<TableField, 'bizValueType'>) => bizValueType === fieldKinds.one || bizValueType === fieldKinds.several

/** The options that the user can choose. If the question allows the user's own words, "other" is the last one. */
export function optionsOf({ options, supportOther }: Question): { valueId: string, value: string }[] {
  const regularOptions = (options ?? []).filter(({ valueId }) => valueId !== OTHER)
  return isTrue(supportOther) || regularOptions.length < (options?.length ?? 0) ? [...regularOptions, { valueId: OTHER, value: '其他' }] : regularOptions
}

// ── Read ────────────────────────────────────────────────────────────────────

export const textOf = ({ value }: FieldAnswer) => String(value ?? '')

export function getSelectedIds({ valueId, valueStructs }: FieldAnswer): string[] {
  const chosen = valueStructs?.map(({ valueId, isOther }) => isTrue(isOther) ? OTHER : valueId)
  const ids = chosen?.length ? chosen : (valueId ?? '').split(',')
  return ids.filter(Boolean)
}

export const getOtherText = ({ valueStructs }: FieldAnswer) => valueStructs?.find(({ isOther }) => isTrue(isOther))?.value ?? ''

export function formatAnswer(field: FieldAnswer & Partial<Question>): string {
  const { bizValueType, valueStructs } = field
  const text = textOf(field)
  if (bizValueType === fieldKinds.percentage)
    return /^\d+(?:\.\d+)?$/.test(text) ? `${text}%` : text
  if (bizValueType === fieldKinds.time)
    return text.replace(' 00:00:00', '')
  if (bizValueType && !isChoice({ bizValueType }))
    return text
  return valueStructs?.map(({ value, isOther }) => isTrue(isOther) ? `其他-${value ?? ''}` : value).join(',') || text
}

// ── Check ───────────────────────────────────────────────────────────────────

const NUMBER = /^(?:[1-9]\d*|0)(?:\.\d{1,2})?$/
export const isNumber = (text: string) => NUMBER.test(text)
/** Removes a leading minus sign, and all decimals after the second. Everything else stays as typed and is refused if it is no number: "100-120" must not become 100120. */
export const cleanNumber = (text: string) => text.trim().replace(/^-/, '').replace(/(\.\d\d)\d+/, '$1')

/** Why an answer cannot be sent: "other" is chosen without a text, the text is not a number, or a required answer is missing. */
export type AnswerError = 'other' | 'number' | 'missing'

export function validateAnswer(field: TableField): AnswerError | undefined {
  const text = textOf(field).trim()
  const chosen = getSelectedIds(field)
  if (isChoice(field) && chosen.includes(OTHER) && !getOtherText(field).trim())
    return 'other'
  if (field.bizValueType === fieldKinds.number && text && !isNumber(text))
    return 'number'
  return isTrue(field.required) && !(isChoice(field) ? chosen.length : text) ? 'missing' : undefined
}

// ── Write ───────────────────────────────────────────────────────────────────

export const createTextAnswer = (value: string): FieldAnswer => ({ value, valueId: '', valueStructs: [{ valueId: '', value, isOther: 0 }] })

/** The chosen options are listed in the question's order. */
export function createChoiceAnswer(field: Question, ids: string[], other = ''): Required<FieldAnswer> {
  const chosen = optionsOf(field).filter(({ valueId }) => ids.includes(valueId))
  const valueStructs = chosen.map(({ valueId, value }) => {
    const isOther = valueId === OTHER
    return { valueId, value: isOther ? other : value, isOther: Number(isOther) }
  })
  return {
    valueStructs,
    valueId: valueStructs.map(({ valueId }) => valueId).join(','),
    value: valueStructs.map(({ value }) => value).join(','),
  }
}

/** The answer after a tap on an option. The option replaces the chosen one. If several may be chosen, the tap adds or removes it. */
export function tapOption(field: TableField, id: string): FieldAnswer {
  const chosen = getSelectedIds(field)
  const toggled = chosen.includes(id) ? chosen.filter(other => other !== id) : [...chosen, id]
  return createChoiceAnswer(field, field.bizValueType === fieldKinds.one ? [id] : toggled, getOtherText(field))
}

/** The answer in the form in which a whole table is submitted: there, "other" has no id. */
export function toSubmit<Field extends TableField>(field: Field): Field {
  if (!isChoice(field))
    return { ...field, ...createTextAnswer(textOf(field)) }
  const offered = optionsOf(field).map(({ valueId }) => valueId)
  // If a chosen option is no longer offered, this is an old answer, and it is sent back unchanged.
  if (!getSelectedIds(field).every(id => offered.includes(id)))
    return field
  const { value, valueStructs } = createChoiceAnswer(field, getSelectedIds(field), getOtherText(field))
  const structs = valueStructs!.map(struct => isTrue(struct.isOther) ? { ...struct, valueId: '' } : struct)
  return { ...field, value, valueStructs: structs, valueId: structs.map(({ valueId }) => valueId).filter(Boolean).join(',') }
}

/** The answer in the form in which a single answer is saved. */
export function toSave(field: TableField): FieldAnswer & Pick<TableField, 'fieldId' | 'structured'> {
  const { fieldId, structured } = field
  const answer = isChoice(field)
    ? createChoiceAnswer(field, getSelectedIds(field), getOtherText(field).trim())
    : { value: textOf(field).trim() }
  return { fieldId, structured, ...answer }
}

// ── Merge with colleagues' answers ──────────────────────────────────────────

/** The keys are the ids of the questions. */
export type Answers = Record<string, FieldAnswer>

export const answerOf = ({ value, valueId, valueStructs }: FieldAnswer): FieldAnswer => ({ value, valueId, valueStructs })
const answersIn = (fields: TableField[]): Answers => Object.fromEntries(fields.map(field => [field.fieldId, answerOf(field)]))

export function withAnswers<Field extends TableField>(fields: Field[], answers: Answers): Field[] {
  return fields.map(field => ({ ...field, ...answers[field.fieldId] }))
}

/** For a table that is sent as a whole: takes over what colleagues have saved meanwhile, except for the questions that were answered here. */
export function mergeAnswers<Field extends TableField>(fields: Field[], serverFields: TableField[], localAnswers: Answers): Field[] {
  return withAnswers(fields, { ...answersIn(serverFields), ...localAnswers })
}
