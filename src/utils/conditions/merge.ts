import type { Condition, Conditions } from './types'
import { OTHER } from './types'

/** Some servers read `fieldCode` and `fieldName`, others `filedCode` and `filed`. This fills in all four. */
export function fieldTransition(conditions: Condition[] = []) {
  return conditions.map((condition) => {
    const code = condition.fieldCode || condition.filedCode || ''
    const name = condition.fieldName || condition.filed || ''
    return { ...condition, fieldCode: code, filedCode: code, fieldName: name, filed: name }
  })
}

const unique = <T>(list: T[]) => [...new Set(list)]

/** How a later condition changes the values of an earlier one on the same field, by format. If the format is missing here, the later condition is dropped. */
const valueMergers: Partial<Record<number, (earlier: Condition['values'], later: Condition['values']) => Condition['values']>> = {
  1: (_, later) => later,
  2: (earlier, later) => unique([...earlier, ...later]),
  3: (_, later) => later,
  5: (_, later) => later,
}

const wordsOf = ({ descVal = '' }: Condition) => descVal.split('|').filter(Boolean)
/** The names of the chosen options, without an answer in the user's own words. */
const optionsIn = (condition: Condition) => wordsOf(condition).filter(word => !word.startsWith('其他-'))

/** Whether every customer who meets the later condition also meets the earlier one. */
function isWithin(later: Condition, earlier: Condition): boolean {
  const [chosen, allowed] = [later, earlier].map(condition => valuesWithOther(condition).map(String)) as [string[], string[]]
  if (Number(later.fieldFormat) > 2)
    return String(chosen) === String(allowed)
  const saysMore = (later.otherContent ?? '').includes(earlier.otherContent ?? '')
  return chosen.length > 0 && chosen.every(value => allowed.includes(value) && (value !== OTHER || saysMore))
}

/** Merges the conditions on the same field into one. Only a condition with `narrows` can stay as a second one: then a customer must meet both. */
export function excludeConditionsRepetition(conditions: Condition[] = []) {
  const kept: ReturnType<typeof fieldTransition> = []
  for (const later of fieldTransition(conditions)) {
    const at = kept.findIndex(earlier => earlier.fieldCode === later.fieldCode && (!later.narrows || isWithin(later, earlier)))
    const earlier = kept[at]
    const join = valueMergers[Number(later.fieldFormat)]
    if (!earlier)
      kept.push(later)
    else if (later.narrows)
      kept[at] = later
    else if (join)
      kept[at] = { ...earlier, values: join(earlier.values, later.values), ...later.descVal && { descVal: join(wordsOf(earlier), optionsIn(later)).join('|') } }
  }
  return kept
}

/** Joins several sets. Where they ask about the same field, the later set changes the earlier one. */
export function mergeSets(...sets: (Partial<Conditions> | undefined)[]): Conditions {
  return {
    groupIds: unique(sets.flatMap(set => set?.groupIds ?? [])),
    conditions: excludeConditionsRepetition(sets.flatMap(set => set?.conditions ?? [])),
  }
}

/** The chosen options including "other", as editors show them. */
export const valuesWithOther = ({ values, supportOther }: Condition) => supportOther ? unique([...values, OTHER]) : values
