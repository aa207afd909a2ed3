import type { Condition, Option, Value } from './types'
import { readTime } from '../recentTime'
import { UNKNOWN } from './types'

/** Compares one value of a customer with a condition. `options` are the choices that the field offers. */
type Test = (actual: Value, condition: Condition, options: Option[]) => boolean

const isChosen: Test = (actual, { values, supportOther, otherContent = '' }, options) =>
  values.some(value => String(value) === String(actual))
  || Boolean(supportOther && !options.some(({ value }) => String(value) === String(actual)) && String(actual).includes(otherContent))

const containsText: Test = (actual, { values }) => values.some(value => String(actual).includes(String(value)))

const isBetween = (value: number, from: number, to: number) => from <= value && value <= to

const tests: Record<number, Test> = {
  1: isChosen,
  2: isChosen,
  3: containsText,
  4: containsText,
  5: (actual, { values: [from, to] }) => isBetween(readTime(actual) ?? Number.NaN, readTime(from) ?? -Infinity, readTime(to) ?? Infinity),
  6: (actual, { values: [low, high] }) => isBetween(Number(actual), Number(low), Number(high)),
  7: (actual, { values: [wanted] }) => Number(actual) === Number(wanted),
}

/** False for a condition without values, such as that for a whole group. */
export const hasCriteria = ({ values, supportOther }: Condition) => values.length > 0 || Boolean(supportOther)

/** Whether a customer meets the condition. `actualValues`: the customer's values in the condition's field. A condition without values is always met. */
export function matchesCondition(condition: Condition, actualValues: Value[], options: Option[] = []): boolean {
  const test = tests[Number(condition.fieldFormat)]
  if (!test || !hasCriteria(condition))
    return true
  return actualValues.length ? actualValues.some(actual => test(actual, condition, options)) : condition.values.includes(UNKNOWN)
}
