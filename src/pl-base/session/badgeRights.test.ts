import { expect, it } from 'vitest'
import { includesRight } from './badgeRights'

it('lets a manager do everything, but only with what the company uses', () => {
  const codes = ['app:av:audio', '@av:nlp:rcrai', 'av:dizev:1', 'app:cus:pellow'] as const
  expect(codes.filter(code => includesRight(['*', '@av:nlp:rcrai'], code))).toEqual(['app:av:audio', '@av:nlp:rcrai'])
})
