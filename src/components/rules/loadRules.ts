import type { Rule } from '@/api/model'
import { succeeded } from '@/api/endpoint'
import { ruleMap } from '@/api/model'
import { mergeRecords } from '@/utils/ownChanges'

export interface TalkPointRules {
  hasLabel: number
  algorithm: string
  positiveRuleMapList: Rule[]
  negativeRuleMapList: Rule[]
}

/** Loads the rules of a talk point: both maps, or only the one for `hasLabel`. Rejects only if none of them can be loaded. */
export async function loadRules(speechId: string, hasLabel?: number): Promise<TalkPointRules[]> {
  const labels = hasLabel === undefined ? [0, 1] : [hasLabel]
  const answers = await Promise.all(labels.map(hasLabel => ruleMap({ speechId, hasLabel })))
  if (!answers.some(succeeded))
    throw answers[0]
  return answers.flatMap((answer, at) => {
    const { algorithm = '', positiveRuleMapList, negativeRuleMapList } = (succeeded(answer) && answer.data) || {}
    if (!positiveRuleMapList && !negativeRuleMapList)
      return []
    return {
      hasLabel: labels[at]!,
      algorithm,
      positiveRuleMapList: positiveRuleMapList ?? [],
      negativeRuleMapList: negativeRuleMapList ?? [],
    }
  })
}

/** The user's changes since `base`, added to `remote`, which colleagues may have changed meanwhile. */
export function mergeRules(base: TalkPointRules, local: TalkPointRules, remote: TalkPointRules): TalkPointRules {
  const merged = (key: 'positiveRuleMapList' | 'negativeRuleMapList') => {
    const isRenamed = (stored: Rule) => local[key].some(({ id, ruleName }) => id === stored.id && ruleName !== stored.ruleName)
    // A new word has no id on this phone. The server may have saved it all the same, if only its answer was lost.
    const keyOf = ({ id, ruleName }: Rule) => id ?? remote[key].find(rule => rule.ruleName === ruleName && !isRenamed(rule))?.id ?? ruleName
    return mergeRecords(keyOf, base[key], local[key], remote[key])
  }
  return { ...remote, positiveRuleMapList: merged('positiveRuleMapList'), negativeRuleMapList: merged('negativeRuleMapList') }
}
