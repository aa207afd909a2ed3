import type { TableField } from './answers'
import { getSelectedIds, isChoice, textOf } from './answers'

/** A question with this rule is asked only while other questions have certain answers. */
export interface SkipRule {
  fieldId: string
  relation: 'all' | 'any' | 'custom' | (string & {})
  /** For "custom": an expression such as "(a&b)|c". Each letter is the name of a condition. */
  relationValue?: string
  conditions?: { name: string, rule: { fieldId: string, values: { valueId: string }[] } }[]
}

/** The ids of the chosen options. For a question without options: "1" if it is answered, else "0". */
export function getFieldValueId(field: TableField): string | string[] {
  if (!isChoice(field))
    return textOf(field) ? '1' : '0'
  const chosen = getSelectedIds(field)
  return chosen.length ? chosen : ['']
}

function reduce(text: string, operator: '&' | '|', holds: (left: string, right: string) => boolean): string {
  const pair = new RegExp(`([01])\\${operator}([01])`)
  const next = text.replace(pair, (_, left, right) => holds(left, right) ? '1' : '0')
  return next === text ? text : reduce(next, operator, holds)
}

/** An expression that cannot be read counts as false. */
function evaluate(expression: string, met: Map<string, boolean>): boolean {
  let text = expression.replace(/\s/g, '').replace(/[a-z]/g, letter => met.get(letter) ? '1' : '0')
  const flat = (part: string) => {
    const withoutAnd = reduce(part, '&', (left, right) => left + right === '11')
    return reduce(withoutAnd, '|', (left, right) => (left + right).includes('1'))
  }
  for (let before = ''; text.includes('(') && text !== before;) {
    before = text
    text = text.replace(/\(([^()]*)\)/g, (_, part: string) => flat(part))
  }
  return flat(text) === '1'
}

interface Reading<Field> {
  conditions: SkipRule[]
  getFieldValueId: (field: Field) => string | string[]
}

/** `exec` returns the ids of the questions that are asked. Questions without a rule are always asked. */
export function createSkipQuestion<Field extends { fieldId: string }>({ conditions: rules, getFieldValueId }: Reading<Field>) {
  return {
    exec(fields: Field[], presets: Field[] = []): string[] {
      const allFields = [...fields, ...presets]
      const isMet = ({ rule }: NonNullable<SkipRule['conditions']>[number]) => {
        const field = allFields.find(({ fieldId }) => fieldId === rule.fieldId)
        return Boolean(field) && rule.values.some(({ valueId }) => getFieldValueId(field!).includes(valueId))
      }
      const isAsked = ({ fieldId }: Field) => {
        const { relation, relationValue = '', conditions = [] } = rules.find(rule => rule.fieldId === fieldId) ?? { relation: 'all' }
        if (!conditions.length)
          return true
        switch (relation) {
          case 'all': return conditions.every(isMet)
          case 'any': return conditions.some(isMet)
          case 'custom': return evaluate(relationValue, new Map(conditions.map(condition => [condition.name, isMet(condition)])))
          default: return false
        }
      }
      return fields.filter(isAsked).map(({ fieldId }) => fieldId)
    },
  }
}
