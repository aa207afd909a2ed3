import type { TableField } from './answers'
import { expect, it } from 'vitest'
import { cleanNumber, createChoiceAnswer, createTextAnswer, fieldKinds, formatAnswer, tapOption, toSave, toSubmit, validateAnswer } from './answers'

const field = (kind: keyof typeof fieldKinds, more: Partial<TableField> = {}): TableField => ({ fieldId: '1', title: '问题', bizValueType: fieldKinds[kind], ...more })
const options = [{ valueId: '1', value: '学区' }, { valueId: '12', value: '地铁, 公交' }, { valueId: '7', value: '价格' }]
const several = (more: Partial<TableField> = {}) => field('several', { options, supportOther: 1, ...more })
const other = (value: string, valueId = '') => ({ valueId, value, isOther: 1 })

it.each<[answer: string, shown: string, TableField]>([
  ['options with the user\'s own text', '学区,其他-安静, 向南', several({ valueStructs: [{ valueId: '1', value: '学区', isOther: 0 }, other('安静, 向南')] })],
  ['an option that is only sent as text', '价格', several({ value: '价格', valueStructs: null })],
  ['no option', '', several({ value: null })],
  ['a percentage', '37.5%', field('percentage', { value: '37.5' })],
  ['a percentage of 0', '0%', field('percentage', { value: 0 })],
  ['no percentage', '', field('percentage', { value: '' })],
  ['a percentage in words', '约三成', field('percentage', { value: '约三成' })],
  ['the number 0', '0', field('number', { value: '0' })],
  ['a day', '2027-11-26', field('time', { value: '2027-11-26 00:00:00' })],
  ['a text with a comma', '两房, 朝南', field('text', { value: '两房, 朝南', valueStructs: [{ valueId: '', value: '旧', isOther: 0 }] })],
])('shows %s as "%s"', (_, shown, answered) => expect(formatAnswer(answered)).toBe(shown))

it('matches options by their whole ID, and keeps them in the order shown', () => {
  const chosen = several(createChoiceAnswer(several(), ['7', '12']))
  expect(chosen.valueId).toBe('12,7')
  expect(tapOption(chosen, '1').valueId).toBe('1,12,7')
  expect(tapOption(chosen, '12').valueStructs).toEqual([{ valueId: '7', value: '价格', isOther: 0 }])
  expect(tapOption({ ...chosen, bizValueType: fieldKinds.one }, '1').valueId).toBe('1')
})

it('sends the user\'s own text as one answer, even if it contains commas', () => {
  const read = several({ valueId: '1', valueStructs: [{ valueId: '1', value: '学区', isOther: 0 }, other('安静, 向南 ')] })
  expect(toSave(read)).toMatchObject({ valueId: '1,other', value: '学区,安静, 向南', valueStructs: [{ valueId: '1' }, other('安静, 向南', 'other')] })
  expect(toSubmit(read)).toMatchObject({ valueId: '1', valueStructs: [{ valueId: '1' }, other('安静, 向南 ')] })
  expect(toSubmit(field('percentage', { value: '37.5' })).valueStructs).toEqual([{ valueId: '', value: '37.5', isOther: 0 }])
})

it('sends back an answer even if its option is no longer offered', () => {
  const read = several({ valueId: '9', value: '医院', valueStructs: [{ valueId: '9', value: '医院', isOther: 0 }] })
  expect(toSubmit(read)).toEqual(read)
})

it.each<[answer: string, fault: string | undefined, TableField]>([
  ['"其他" without a text', 'other', several(createChoiceAnswer(several(), ['1', 'other'], ' '))],
  ['"其他" with a text', undefined, several(createChoiceAnswer(several(), ['other'], '向南'))],
  ['a required choice without an answer', 'missing', several({ required: 1 })],
  ['an optional choice without an answer', undefined, several()],
  ['a required text of blanks', 'missing', field('text', { required: 1, ...createTextAnswer('  ') })],
  ['a required percentage of 0', undefined, field('percentage', { required: 1, value: 0 })],
  ['a required percentage without an answer', 'missing', field('percentage', { required: 1 })],
  ['a number that begins with 0', 'number', field('number', { value: '05' })],
  ['a number that ends with 0', undefined, field('number', { value: '0.50' })],
])('checks %s', (_, fault, answered) => expect(validateAnswer(answered)).toBe(fault))

it.each([['-5', '5'], ['1.234', '1.23'], ['-1.239', '1.23'], ['12.', '12.'], ['120', '120'], ['0.05', '0.05'], ['128 ', '128'], ['100-120', '100-120']])('cleans the number "%s"', (typed, clean) => expect(cleanNumber(typed)).toBe(clean))
