import { expect, it } from 'vitest'
import { mergeRules } from './loadRules'

function rules(...positive: [id: string | undefined, ruleName: string][]) {
  return {
    hasLabel: 0,
    algorithm: 'NLP',
    positiveRuleMapList: positive.map(([id, ruleName]) => ({ id, ruleName, ruleValue: ruleName })),
    negativeRuleMapList: [],
  }
}

it('adds a new word only once, even if the first answer was lost', () => {
  const base = rules(['1', '学区'], ['2', '地铁'])
  const local = rules(['1', '好学区'], [undefined, '朝南'])
  const remote = rules(['1', '好学区'], ['3', '朝南'], ['4', '绿化'])
  expect(mergeRules(base, local, remote).positiveRuleMapList.map(({ ruleName }) => ruleName)).toEqual(['好学区', '朝南', '绿化'])
})

it('keeps both a renamed word and a new word with its old name', () => {
  const base = rules(['1', '学区'])
  const local = rules(['1', '好学区'], [undefined, '学区'])
  expect(mergeRules(base, local, base).positiveRuleMapList.map(({ ruleName }) => ruleName)).toEqual(['好学区', '学区'])
})
