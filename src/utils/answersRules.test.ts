import { expect, it } from 'vitest'
import { createSkipQuestion, getFieldValueId } from './answersRules'

const fields = [{ fieldId: 'x', ids: ['12'] }, { fieldId: 'y', ids: '1' }, { fieldId: 'z', ids: ['other'] }, { fieldId: 'asked', ids: '0' }]
const when = (name: string, fieldId: string, valueId: string) => ({ name, rule: { fieldId, values: [{ valueId }] } })
const [holds, fails, unknown] = [when('a', 'x', '12'), when('b', 'x', '1'), when('c', 'nowhere', '')]

it.each<[isAsked: boolean, relation: string, relationValue: string | undefined, conditions: ReturnType<typeof when>[] | undefined]>([
  [true, 'all', undefined, undefined],
  [false, 'all', undefined, [holds, fails]],
  [true, 'any', undefined, [holds, fails]],
  [false, 'all', undefined, [unknown]],
  [true, 'all', undefined, [when('a', 'preset', '5')]],
  [true, 'all', undefined, [when('a', 'y', ''), when('b', 'z', 'other')]],
  [true, 'custom', 'a | b & c', [holds, fails, unknown]],
  [false, 'custom', '(a|b)&c', [holds, fails, unknown]],
  [true, 'custom', '((b|(a&1))&(a))', [holds, fails]],
  [false, 'custom', 'd', [holds]],
  [false, 'custom', undefined, [holds]],
  [false, 'custom', '(a', [holds]],
  [false, 'custom', 'a&&a', [holds]],
  [false, 'custom', 'a', [holds, { ...fails, name: 'a' }]],
  [false, 'sometimes', undefined, [holds]],
])('question is asked: %s, by the relation "%s" %s', (isAsked, relation, relationValue, conditions) => {
  const rules = [{ fieldId: 'asked', relation, relationValue, conditions }, { fieldId: 'asked', relation: 'sometimes', conditions: [holds] }]
  const shown = createSkipQuestion<typeof fields[number]>({ conditions: rules, getFieldValueId: ({ ids }) => ids }).exec(fields, [{ fieldId: 'preset', ids: ['5'] }])
  expect(shown).toEqual(isAsked ? ['x', 'y', 'z', 'asked'] : ['x', 'y', 'z'])
})

it('reads choices as option IDs, and other answers as "1" or "0"', () => {
  const reading = (bizValueType: 2 | 7, answered: object) => getFieldValueId({ fieldId: '', title: '', bizValueType, ...answered })
  expect([reading(2, { valueId: '7,12' }), reading(2, {}), reading(7, { value: '0' }), reading(7, {})]).toEqual([['7', '12'], [''], '1', '0'])
})
