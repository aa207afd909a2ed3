import type { ProfileField } from '../customers/customerFields'
import type { Customer, Profile } from '../customers/customers'
import type { FieldAnswer, TableField } from '@/utils/answers'
import type { SkipRule } from '@/utils/answersRules'
import { createTextAnswer, fieldKinds, formatAnswer, getOtherText, getSelectedIds, isChoice, textOf } from '@/utils/answers'
import { createSkipQuestion, getFieldValueId } from '@/utils/answersRules'
import { OTHER } from '@/utils/conditions'
import { createRandom } from '../core/random'
import { profileFields } from '../customers/customerFields'
import { choices, customers } from '../customers/customers'
import { visitsBy } from '../customers/customerVisits'
import { assessmentsOf, drafts } from './assessments'

const profileValues = (profile: Profile, { key }: ProfileField) => [profile[key]].flat().filter(Boolean)

/** An answer of the profile in the form that tables use. A text that isn't one of the options is in the customer's own words. */
export function answerIn(profile: Profile, field: ProfileField): FieldAnswer {
  const { options = [] } = field
  const values = profileValues(profile, field)
  if (!options.length)
    return values.length ? createTextAnswer(values[0]!) : { value: '', valueId: '', valueStructs: [] }
  const isOption = (value: string) => options.some(option => option.value === value)
  const valueStructs = values.map(value => ({ valueId: isOption(value) ? value : '', value, isOther: Number(!isOption(value)) }))
  return { valueStructs, value: values.join(','), valueId: valueStructs.map(({ valueId }) => valueId).filter(Boolean).join(',') }
}

export function questionOf({ profile }: Pick<Customer, 'profile'>, field: ProfileField): TableField {
  const { id, title, kind, remark, required, options, other } = field
  return {
    fieldId: id,
    title,
    remark,
    bizValueType: fieldKinds[kind],
    required: Number(Boolean(required)),
    options: options?.map(({ value, name }) => ({ valueId: String(value), value: name })) ?? [],
    supportOther: Number(Boolean(other)),
    structured: Number(Boolean(options)),
    ...answerIn(profile, field),
  }
}

export const questionsOf = (customer: Customer) => profileFields.map(field => questionOf(customer, field))

// ── Which questions are asked ───────────────────────────────────────────────

function createSkipRule(fieldId: string, about: string, valueIds: string[]): SkipRule {
  return {
    fieldId: `tag_${fieldId}`,
    relation: 'any',
    conditions: [{ name: 'a', rule: { fieldId: `tag_${about}`, values: valueIds.map(valueId => ({ valueId })) } }],
  }
}

/** The down payment is asked for only with a loan, and schooling only with children. An empty id stands for "not answered yet". */
export const skipRules = [
  createSkipRule('downPayment', 'payment', ['', '商业贷款', '公积金贷款', '组合贷款']),
  createSkipRule('schooling', 'family', ['', '三口之家', '四口之家', '三代同堂']),
]
const rules = createSkipQuestion({ conditions: skipRules, getFieldValueId })
export const askedFieldIds = (questions: TableField[]) => rules.exec(questions)

// ── Answers ─────────────────────────────────────────────────────────────────

/** A change that a user has made to a customer's answer. */
export interface AnswerChange { customerId: string, fieldId: string, eventId: string, time: number, before: FieldAnswer, after: string }
export const answerChanges: AnswerChange[] = []

/** The texts to keep in the profile; undefined if the answer contains an option that the question doesn't have. */
function toProfileValues(question: TableField, answered: FieldAnswer): string[] | undefined {
  if (!isChoice(question))
    return [textOf(answered).trim()].filter(Boolean)
  const otherText = question.supportOther ? getOtherText(answered).trim() : ''
  const textFor = (id: string) => id === OTHER ? otherText : question.options?.find(({ valueId }) => valueId === id)?.value
  const values = getSelectedIds(answered).map(textFor)
  return values.every(Boolean) ? values as string[] : undefined
}

export const fieldOf = (id: string) => profileFields.find(field => field.id === id)

export interface AnsweredField extends FieldAnswer { fieldId: string }

export function isValidAnswer(customer: Customer, answered: AnsweredField): boolean {
  const field = fieldOf(answered.fieldId)
  return Boolean(field && toProfileValues(questionOf(customer, field), answered))
}

/** Saves a valid answer in the profile, and adds it to the changes. Returns false if the profile already has this answer. */
export function saveAnswer(customer: Customer, answered: AnsweredField, eventId = ''): boolean {
  const field = fieldOf(answered.fieldId)!
  const { profile } = customer
  const before = answerIn(profile, field)
  const values = toProfileValues(questionOf(customer, field), answered)!
  // The order in which options were chosen doesn't matter.
  if (JSON.stringify(profileValues(profile, field).sort()) === JSON.stringify([...values].sort()))
    return false
  Object.assign(profile, { [field.key]: Array.isArray(profile[field.key]) ? values : values[0] ?? '' })
  const after = formatAnswer(questionOf(customer, field))
  answerChanges.push({ customerId: customer.id, fieldId: field.id, eventId, time: Date.now(), before, after })
  return true
}

/** Saves a single answer, and removes the field from drafts, so that consultants who have begun a table see the new answer. */
export function replaceAnswer(customer: Customer, answered: AnsweredField, eventId?: string): void {
  if (!saveAnswer(customer, answered, eventId))
    return
  for (const { id } of assessmentsOf(customer))
    drafts.set(id, (drafts.get(id) ?? []).filter(({ fieldId }) => fieldId !== answered.fieldId))
}

/** In the demo, most customers who came again have changed their budget since the visit before. */
const { randomItem } = createRandom(20260610)
const budgetField = fieldOf('tag_budget')!
for (const customer of customers.filter(({ dizevId }) => dizevId)) {
  const visit = visitsBy(customer).at(-1)
  const budget = randomItem(choices.budget)
  if (visit && visit.order > 1 && !visit.special && budget !== customer.profile.budget) {
    answerChanges.push({
      customerId: customer.id,
      fieldId: budgetField.id,
      eventId: `e${visit.id}`,
      time: visit.endTime,
      before: answerIn({ ...customer.profile, budget }, budgetField),
      after: customer.profile.budget,
    })
  }
}
