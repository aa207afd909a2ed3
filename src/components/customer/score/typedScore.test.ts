import { expect, it } from 'vitest'
import { isScore, scoreText } from './typedScore'

it.each([
  ['150', '100', true],
  ['12.345', '12.345', true],
  ['1a2', '12', true],
  ['1.2.3', '1.2.3', false],
  ['.', '.', false],
  ['', '', false],
])('%o becomes %o and may be sent: %o', (typed, text, sendable) => {
  expect(scoreText(typed)).toBe(text)
  expect(isScore(text)).toBe(sendable)
})
