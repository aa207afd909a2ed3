import { expect, it } from 'vitest'
import { createSkipQuestion, getFieldValueId } from './answersRules'

const fields = [{ fieldId: 'x', ids: ['12'] }, { fieldId: 'y', ids: '1' }, { fieldId: 'z', ids: ['other'] }, { fieldId: 'asked', ids: '0' }]
const when = (name: string, fieldId: string, valueId: string) => ({ name, rule: { fieldId, values: [{ valueId }] } })
const [holds, fails, unknown] = [when('a', 'x', '12'), when('b', 'x', '1'), when('c', 'nowhere', '')]

it.each<[rule: string, isAsked: boolean, relation: string, relationValue: string | undefined, conditions?: ReturnType<typeof when>[]]>([
  ['no conditions', true, 'all', undefined, undefined],
  ['two conditions, of which all must hold', false, 'all', undefined, [holds, fails]],
  ['two conditions, of which one must hold', true, 'any', undefined, [holds, fails]],
  ['a condition on an unknown question', false, 'all', undefined, [unknown]],
  ['a condition on an earlier answer', true, 'all', undefined, [when('a', 'preset', '5')]],
  ['conditions on any value and on the user\'s own text', true, 'all', undefined, [when('a', 'y', ''), when('b', 'z', 'other')]],
  ['an expression with | and &', true, 'custom', 'a | b & c', [holds, fails, unknown]],
  ['an expression with brackets', false, 'custom', '(a|b)&c', [holds, fails, unknown]],
  ['an expression with nested brackets', true, 'custom', '((b|(a&1))&(a))', [holds, fails]],
  ['an expression with an unknown name', false, 'custom', 'd', [holds]],
  ['no expression', false, 'custom', undefined, [holds]],
  ['an expression with an open bracket', false, 'custom', '(a', [holds]],
  ['an expression with a double sign', false, 'custom', 'a&&a', [holds]],
  ['an expression with a name that two conditions have', false, 'custom', 'a', [holds, { ...fails, name: 'a' }]],
  ['an unknown relation', false, 'sometimes', undefined, [holds]],
])('with %s, a question is asked: %s', (_, isAsked, relation, relationValue, conditions) => {
  const rules = [{ fieldId: 'asked', relation, relationValue, conditions }, { fieldId: 'asked', relation: 'sometimes', conditions: [holds] }]
  const shown = createSkipQuestion<typeof fields[number]>({ conditions: rules, getFieldValueId: ({ ids }) => ids }).exec(fields, [{ fieldId: 'preset', ids: ['5'] }])
  expect(shown).toEqual(isAsked ? ['x', 'y', 'z', 'asked'] : ['x', 'y', 'z'])
})

it('reads choices as option IDs, and other answers as "1" or "0"', () => {
  const reading = (bizValueType: 2 | 7, answered: object) => getFieldValueId({ fieldId: '', title: '', bizValueType, ...answered })
  expect([reading(2, { valueId: '7,12' }), reading(2, {}), reading(7, { value: '0' }), reading(7, {})]).toEqual([['7', '12'], [''], '1', '0'])
})
