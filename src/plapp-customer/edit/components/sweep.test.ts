import { expect, it } from 'vitest'
import { toggleSweptRows } from './sweep'

it.each([
  ['down', [], 1, 3, [1, 2, 3]],
  ['up', [5], 2, -2, [5, 2, 1]],
  ['over selected rows, which clears them', [1, 2, 4], 1, 3, [4]],
  ['past the end', [], 2, 9, [2, 3, 4, 5]],
  ['that does not move', [3], 1, 0, [3]],
])('changes the selection by a swipe %s', (_, before, start, steps, after) => expect(toggleSweptRows(before, start, steps, 6)).toEqual(after))
