import { expect, it } from 'vitest'
import { cleanScore, isValidScore } from './typedScore'

it.each([
  ['150', '100', true],
  ['12.345', '12.345', true],
  ['1a2', '12', true],
  ['1.2.3', '1.2.3', false],
  ['.', '.', false],
  ['', '', false],
])('%o becomes %o and may be sent: %o', (typed, text, sendable) => {
  expect(cleanScore(typed)).toBe(text)
  expect(isValidScore(text)).toBe(sendable)
})
