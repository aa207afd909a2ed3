import type { Condition, Option, Value } from './types'
import { readTime } from '../recentTime'
import { UNKNOWN } from './types'

/** Looks at one thing known of a customer; `options` are the answers that the field offers. */
type Test = (held: Value, condition: Condition, options: Option[]) => boolean

const isChosen: Test = (held, { values, supportOther, otherContent = '' }, options) =>
  values.some(value => String(value) === String(held))
  || Boolean(supportOther && !options.some(({ value }) => String(value) === String(held)) && String(held).includes(otherContent))

const holdsText: Test = (held, { values }) => values.some(value => String(held).includes(String(value)))

const lies = (held: number, from: number, to: number) => from <= held && held <= to

const tests: Record<number, Test> = {
  1: isChosen,
  2: isChosen,
  3: holdsText,
  4: holdsText,
  5: (held, { values: [from, to] }) => lies(readTime(held) ?? Number.NaN, readTime(from) ?? -Infinity, readTime(to) ?? Infinity),
  6: (held, { values: [low, high] }) => lies(Number(held), Number(low), Number(high)),
  7: (held, { values: [wanted] }) => Number(held) === Number(wanted),
}

/** False for a condition that stands for a whole group: it has no values to compare. */
export const asksSomething = ({ values, supportOther }: Condition) => values.length > 0 || Boolean(supportOther)

/** Whether a customer meets the condition. `known`: what is known of the customer on its field. A condition without values is always met. */
export function meets(condition: Condition, known: Value[], options: Option[] = []): boolean {
  const test = tests[Number(condition.fieldFormat)]
  if (!test || !asksSomething(condition))
    return true
  return known.length ? known.some(held => test(held, condition, options)) : condition.values.includes(UNKNOWN)
}
