import type { Condition, Conditions } from './types'
import { OTHER } from './types'

/** Both names of the field say the same. */
export function fieldTransition(conditions: Condition[] = []) {
  return conditions.map((condition) => {
    const code = condition.fieldCode || condition.filedCode || ''
    const name = condition.fieldName || condition.filed || ''
    return { ...condition, fieldCode: code, filedCode: code, fieldName: name, filed: name }
  })
}

const unique = <T>(list: T[]) => [...new Set(list)]

/** How a later condition on the same field changes the earlier one; by all other formats it is dropped. */
const joined: Partial<Record<number, (earlier: Condition['values'], later: Condition['values']) => Condition['values']>> = {
  1: (_, later) => later,
  2: (earlier, later) => unique([...earlier, ...later]),
  3: (_, later) => later,
  5: (_, later) => later,
}

const wordsOf = ({ descVal = '' }: Condition) => descVal.split('|').filter(Boolean)
/** An answer beside the options is not joined. */
const optionsIn = (condition: Condition) => wordsOf(condition).filter(word => !word.startsWith('其他-'))

/** Whoever meets the later condition meets the earlier one too. */
function isWithin(later: Condition, earlier: Condition): boolean {
  const [chosen, allowed] = [later, earlier].map(condition => withOther(condition).map(String)) as [string[], string[]]
  if (Number(later.fieldFormat) > 2)
    return String(chosen) === String(allowed)
  const saysMore = (later.otherContent ?? '').includes(earlier.otherContent ?? '')
  return chosen.length > 0 && chosen.every(value => allowed.includes(value) && (value !== OTHER || saysMore))
}

/** One condition for each field, in the order in which the fields were first met; more only where a choice narrows an earlier one. */
export function excludeConditionsRepetition(conditions: Condition[] = []) {
  const kept: ReturnType<typeof fieldTransition> = []
  for (const later of fieldTransition(conditions)) {
    const at = kept.findIndex(earlier => earlier.fieldCode === later.fieldCode && (!later.narrows || isWithin(later, earlier)))
    const earlier = kept[at]
    const join = joined[Number(later.fieldFormat)]
    if (!earlier)
      kept.push(later)
    else if (later.narrows)
      kept[at] = later
    else if (join)
      kept[at] = { ...earlier, values: join(earlier.values, later.values), ...later.descVal && { descVal: join(wordsOf(earlier), optionsIn(later)).join('|') } }
  }
  return kept
}

/** The later sets lie over the earlier ones. */
export function mergeSets(...sets: (Partial<Conditions> | undefined)[]): Conditions {
  return {
    groupIds: unique(sets.flatMap(set => set?.groupIds ?? [])),
    conditions: excludeConditionsRepetition(sets.flatMap(set => set?.conditions ?? [])),
  }
}

/** "Other" as one of the chosen options, as editors show it. */
export const withOther = ({ values, supportOther }: Condition) => supportOther ? unique([...values, OTHER]) : values
