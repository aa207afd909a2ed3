import type { Condition, ConditionField, FieldFormat, Value } from '@/utils/conditions'
import { expect, it } from 'vitest'
import { cleanAmount, cleanBound, completeField, conditionsOf, descriptionOf, isAmount, problemIn, restore, toCondition } from './formFields'

const rooms: ConditionField = completeField({ filedCode: 'rooms', filedName: '户型', fieldFormat: 2, supportOther: true, values: [{ value: 3, name: '三房' }, { value: 4, name: '四房' }] }, [])
const filled = (fieldFormat: FieldFormat, ...defVal: Value[]) => ({ ...restore({ filedCode: 'x', filedName: 'X', fieldFormat }, []), defVal })

it('saves the user\'s own text beside the options, and shows it again', () => {
  const field = { ...restore(rooms, []), defVal: [4, 'other'], otherContent: '阁楼' }
  const saved = toCondition(field)
  expect(saved).toMatchObject({ values: [4], supportOther: true, otherContent: '阁楼', descVal: '四房|其他-阁楼' })
  expect(descriptionOf(restore(rooms, [saved]))).toBe('四房|其他-阁楼')
})

it('keeps and shows a saved option that is no longer offered', () => {
  const saved: Condition = { filedCode: 'rooms', filed: '户型', fieldFormat: 2, values: [9], descVal: '未知' }
  const field = restore(rooms, [saved])
  expect([field.defVal, descriptionOf(field)]).toEqual([[], '未知'])
  expect(toCondition(field)).toBe(saved)
})

it('keeps all saved conditions of a field until the user fills it in again', () => {
  const [earlier, later]: Condition[] = [3, 4].map(room => ({ filedCode: 'rooms', fieldFormat: 2, values: [room] }))
  const field = restore(rooms, [earlier!, later!])
  expect(conditionsOf([field], [earlier!])).toEqual([earlier, later])
  expect(conditionsOf([{ ...field, defVal: [], saved: undefined }], [earlier!])).toEqual([])
})

it('saves a period from the start of its first day to the end of its last', () => {
  const saved = toCondition(filled(5, '2026-03-01', '2026-03-31'))
  expect(saved.values).toEqual(['2026-03-01 00:00:00', '2026-03-31 23:59:59'])
  expect(restore({ filedCode: 'x', filedName: 'X', fieldFormat: 5 }, [saved]).defVal).toEqual(['2026-03-01', '2026-03-31'])
})

it.each([
  ['a range without an end', '请完善区间', [filled(6, '5', '')]],
  ['a range that ends before its start', '区间范围不正确', [filled(6, '9', '10'), filled(6, '9', '3')]],
  ['a period without an end', '请完善时间筛选', [filled(5, '2026-03-01')]],
  ['right and empty ranges', undefined, [filled(6, '3', '3'), filled(6, '', ''), filled(6, '9', '10')]],
])('checks %s', (_, problem, fields) => expect(problemIn(fields)).toBe(problem))

it.each([['250', '100'], ['12.345', '12.345'], ['1a2', '12'], ['-5', '5'], ['130', '130', '意向面积（㎡）']])('corrects the range limit %s to %s', (typed, clean, name = '服务分') => {
  expect(cleanBound(typed, name)).toBe(clean)
})
it.each([['3.456', false, '3.45'], ['1.2.3', false, '1.2'], ['-5', false, '5'], ['12.5', true, '12.5'], ['007', false, '007']])('checks the number %s (valid: %s) and corrects it to %s', (typed, right, clean) => {
  expect([isAmount(typed), cleanAmount(typed)]).toEqual([right, clean])
})
