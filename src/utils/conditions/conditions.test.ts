import type { Condition, FieldFormat, Value } from '.'
import { expect, it } from 'vitest'
import { describeCondition, describeConditions, describeOptions, excludeConditionsRepetition, matchesCondition, mergeSets, valuesWithOther } from '.'
import { toTime } from '../date'

const asks = (fieldFormat: FieldFormat, values: Value[], more: Partial<Condition> = {}): Condition => ({ fieldCode: 'x', fieldFormat, values, ...more })
const options = [{ value: '三房', name: '三房' }, { value: '四房', name: '四房' }]

it.each<[string, Condition, Value[], boolean]>([
  ['one option', asks(1, ['三房']), ['三房'], true],
  ['an option sent as a number', asks(1, ['2']), [2], true],
  ['any of several options', asks(2, ['三房', '四房']), ['两房', '四房'], true],
  ['none of the options', asks(2, ['三房']), ['四房'], false],
  ['the user\'s own text', asks(2, [], { supportOther: true, otherContent: '阁楼' }), ['带阁楼的'], true],
  ['the user\'s own text, compared with an option', asks(2, [], { supportOther: true }), ['四房'], false],
  ['a part of a text', asks(3, ['地铁']), ['离地铁近'], true],
  ['the last second of a period', asks(5, ['2026-05-01 00:00:00', '2026-05-31 23:59:59']), [toTime('2026-05-31 23:59:59')], true],
  ['the day after a period', asks(5, ['2026-05-01 00:00:00', '2026-05-31 23:59:59']), [toTime('2026-06-01')], false],
  ['the edge of a range', asks(6, ['80', '90']), [90], true],
  ['a range by numbers, not letters', asks(6, ['9', '100']), [50], true],
  ['a number', asks(7, ['2.0']), [2], true],
  ['no known value', asks(7, ['0']), [], false],
  ['no wanted value', asks(2, []), [], true],
  ['a whole group', asks(-1, []), [], true],
])('checks a condition: %s', (_, condition, values, met) => expect(matchesCondition(condition, values, options)).toBe(met))

it.each<[string, FieldFormat, Value[]]>([
  ['replaces one option', 1, [2, 3]],
  ['adds to several options', 2, [1, 2, 3]],
  ['replaces a text', 3, [2, 3]],
  ['replaces a period', 5, [2, 3]],
  ['does not change a range', 6, [1, 2]],
])('a later condition on the same field %s', (_, format, values) => {
  const [kept, ...others] = excludeConditionsRepetition([asks(format, [1, 2], { filed: '户型' }), { filedCode: 'x', fieldFormat: format, values: [2, 3] }])
  expect(others).toEqual([])
  expect(kept).toMatchObject({ fieldCode: 'x', filedCode: 'x', fieldName: '户型', values })
})

it.each<[FieldFormat, string]>([[1, '四房'], [2, '三房|四房']])('describes two merged conditions of format %i', (format, told) => {
  const later = asks(format, ['四房'], { descVal: '四房|其他-阁楼', supportOther: true, otherContent: '阁楼' })
  expect(excludeConditionsRepetition([asks(format, ['三房'], { descVal: '三房' }), later]).map(describeCondition)).toEqual([told])
})

it('does not merge conditions on different fields if they use the server\'s key `filedCode`', () => {
  const { groupIds, conditions } = mergeSets({ groupIds: ['3', '5'], conditions: [{ filedCode: 'a', fieldFormat: 1, values: [1] }] }, undefined, { groupIds: ['3'], conditions: [{ filedCode: 'b', fieldFormat: 1, values: [2] }] })
  expect(groupIds).toEqual(['3', '5'])
  expect(conditions.map(({ fieldCode }) => fieldCode)).toEqual(['a', 'b'])
})

it('narrows an earlier choice, and keeps both conditions if they share no option', () => {
  const on = (fieldCode: string, ...values: Value[]) => asks(2, values, { fieldCode })
  const narrowed = [on('purpose', '改善', '自住'), on('concerns', '学区'), { ...on('purpose', '改善'), narrows: true as const }, { ...on('concerns', '价格'), narrows: true as const }]
  const kept = excludeConditionsRepetition(narrowed)
  expect(kept.map(({ values }) => values)).toEqual([['改善'], ['学区'], ['价格']])
  expect(excludeConditionsRepetition([...kept, ...kept])).toEqual(kept)
})

it('describes chosen options, ranges and periods', () => {
  const chosen = asks(2, ['四房'], { supportOther: true, otherContent: '阁楼' })
  expect(describeOptions(valuesWithOther(chosen), options, chosen.otherContent)).toBe('四房|其他-阁楼')
  expect(describeOptions(['五房'], options)).toBe('')
  expect(describeCondition(asks(6, ['80', '90']))).toBe('80 ~ 90')
  expect(describeCondition(asks(5, ['2019-12-30 00:00:00', '2020-01-02 23:59:59']))).toBe('2019/12/30 - 2020/01/02')
  expect(describeConditions([asks(6, ['80', '90'], { filed: '服务分' }), asks(3, ['地铁', '学区'], { fieldName: '关注点' })])).toEqual(['服务分：80 ~ 90', '关注点：地铁、学区'])
})
