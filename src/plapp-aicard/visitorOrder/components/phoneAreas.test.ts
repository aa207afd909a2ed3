import { expect, it } from 'vitest'
import { areas, isPhone, maskPhone, phoneEnds, readDigits } from './phoneAreas'

const [mainland, taiwan, macau, hongkong] = areas as [typeof areas[0], typeof areas[0], typeof areas[0], typeof areas[0]]

it.each([
  [mainland, 0, '13812345678', '13812345678', ['138', '5678']],
  [mainland, 1, '1385678', '138****5678', ['138', '5678']],
  [mainland, 1, '13812345678', '138****5678', ['138', '5678']],
  [mainland, 2, '13845678', '138***45678', ['138', '45678']],
  [taiwan, 2, '45678', '****45678', ['', '45678']],
  [hongkong, 0, '51234567', '51234567', ['', '4567']],
])('accepts $2 as a phone number of $label, input mode $1', (area, at, digits, phone, ends) => {
  const way = area.ways[at]!
  expect(isPhone(digits, area, way)).toBe(true)
  expect(maskPhone(digits, area, way)).toBe(phone)
  expect(Object.values(phoneEnds(phone, area, way))).toEqual(ends)
})

it.each([
  [mainland, 0, '23812345678'],
  [mainland, 1, '2385678'],
  [mainland, 1, '138567'],
  [mainland, 1, '1381234567'],
  [macau, 0, '51234567'],
  [hongkong, 0, '71234567'],
])('refuses $2 as a phone number of $label, input mode $1', (area, at, digits) => {
  expect(isPhone(digits, area, area.ways[at]!)).toBe(false)
})

it.each([
  [0, '1391111', '1391111'],
  [0, '139111122223', '13911112222'],
  [0, '+86 139-1111-2222', '13911112222'],
  [0, '0086 139 1111 2222', '13911112222'],
  [0, '10:30 王先生 139 1111 2222', '13911112222'],
  [0, '1号楼李女士13911112222，看三房', '13911112222'],
  [0, '10:30 王先生 139****2222', '1392222'],
  [1, '10:30 王先生 139****2222', '1392222'],
])('in input mode %i, reads "%s" as %s', (at, text, digits) => expect(readDigits(text, mainland, mainland.ways[at]!)).toBe(digits))
