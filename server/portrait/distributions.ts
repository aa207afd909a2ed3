import type { Field } from '../customers/customerFields'
import type { Customer } from '../customers/customers'
import type { Distribution, PortraitField, Share } from '@/api/portrait'
import type { Condition, Value } from '@/utils/conditions'
import { OTHER, UNKNOWN } from '@/utils/conditions'
import { percent } from '../analytics/measures'
import { createFieldReader, fields, formatOf, profileFields } from '../customers/customerFields'

const hasAnswers = ({ id, kind }: Field) => ['one', 'several', 'text'].includes(kind) && !['user_id', 'cus_name'].includes(id)
/** The fields that the portrait of a group shows, first those that customers answer. The names of customers and consultants are left out. */
export const drawnFields = [...profileFields, ...fields.filter(field => !('key' in field))].filter(hasAnswers)

interface Question {
  customers: Customer[]
  /** The conditions by which the customers were chosen. */
  conditions: Condition[]
  /** Whether customers without an answer count, too. */
  withUnknown: boolean
}

function answersByCustomer({ customers, conditions }: Question, field: Field): Value[][] {
  return customers.map(createFieldReader(conditions)).map(read => read(field))
}

export function countOf(question: Question, field: Field): number {
  return question.withUnknown ? question.customers.length : answersByCustomer(question, field).filter(answers => answers.length).length
}

export function headOf(question: Question, field: Field): Omit<PortraitField, 'id'> {
  return { fieldCode: field.id, fieldName: field.title, fieldFormat: formatOf(field), count: countOf(question, field) }
}

/** The most texts that a chart shows. */
const MAX_TEXTS = 100

/** A filter by a text also finds longer answers that contain it, so these are counted, too. */
function foundBy(counts: Map<string, number>): [text: string, count: number][] {
  const said = [...counts].sort(([, a], [, b]) => b - a)
  const holds = (other: string, text: string) => other === text || (text !== UNKNOWN && other.includes(text))
  const countWith = (text: string) => said.filter(([other]) => holds(other, text)).reduce((sum, [, count]) => sum + count, 0)
  return said.slice(0, MAX_TEXTS).map(([text]) => [text, countWith(text)])
}

const optionFor = ({ options }: Field, answer: Value) => options?.find(({ value }) => String(value) === String(answer))
const isOffered = (field: Field, answer: Value) => !field.options || optionFor(field, answer) !== undefined
export const nameOf = (field: Field, answer: Value) => answer === UNKNOWN ? '未知' : optionFor(field, answer)?.name ?? String(answer)

/** The answers that are not among the options, in the customers' own words. */
export function othersOf(question: Question, field: Field): Share[] {
  const said = answersByCustomer(question, field).flatMap(answers => answers.filter(answer => !isOffered(field, answer)).map(String))
  const answerCount = countOf(question, field)
  return [...new Set(said)].map((value) => {
    const count = said.filter(other => other === value).length
    return { value, count, rate: percent(count, answerCount) }
  }).sort((a, b) => b.count - a.count)
}

/** How many customers gave each answer. Among these customers, a filter by the answer finds the same number. */
export function distributionOf(question: Question, field: Field): Distribution {
  const head = headOf(question, field)
  const counts = new Map<string, number>()
  const unanswered = question.withUnknown ? [UNKNOWN] : []
  for (const answers of answersByCustomer(question, field)) {
    const codes = answers.map(answer => isOffered(field, answer) ? String(answer) : OTHER)
    for (const code of new Set(codes.length ? codes : unanswered))
      counts.set(code, (counts.get(code) ?? 0) + 1)
  }
  const shares = [...field.options ? counts : foundBy(counts)]
    .map(([code, count]): Share => ({ code, value: nameOf(field, code), count, rate: percent(count, head.count) }))
    .sort((a, b) => b.count - a.count)
  return {
    ...head,
    contentBodyList: shares.filter(({ code }) => code !== OTHER),
    otherContentBody: shares.find(({ code }) => code === OTHER) ?? null,
  }
}
