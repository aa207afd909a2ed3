import { expect, it } from 'vitest'
import { sortByRate } from './sorting'

it.each([
  ['highest', 0, [95, 60, 40, undefined]],
  ['lowest', 1, [40, 60, 95, undefined]],
])('puts the %s rate first, and those without a rate last', (_, status, order) => {
  expect(sortByRate([40, undefined, 95, 60], rate => rate, status)).toEqual(order)
})
