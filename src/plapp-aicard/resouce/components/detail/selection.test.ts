import type { Range } from './selection'
import { expect, it } from 'vitest'
import { toggleSentence } from './selection'

it('keeps the selected sentences in one unbroken range', () => {
  const steps: [tapped: number, left: Range][] = [[5, [5, 5]], [2, [2, 5]], [4, [2, 3]], [2, [3, 3]], [3, undefined]]
  let range: Range
  for (const [tapped, left] of steps)
    expect(range = toggleSentence(range, tapped)).toEqual(left)
})
