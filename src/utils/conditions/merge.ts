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

/** One condition for each field, in the order in which the fields were first met. */
export function excludeConditionsRepetition(conditions: Condition[] = []) {
  const kept = new Map<string, ReturnType<typeof fieldTransition>[number]>()
  for (const later of fieldTransition(conditions)) {
    const earlier = kept.get(later.fieldCode)
    const join = joined[Number(later.fieldFormat)]
    if (!earlier)
      kept.set(later.fieldCode, later)
    else if (join)
      kept.set(later.fieldCode, { ...earlier, values: join(earlier.values, later.values) })
  }
  return [...kept.values()]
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
