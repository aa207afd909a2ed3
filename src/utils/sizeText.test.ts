import { expect, it } from 'vitest'
import { sizeText } from './sizeText'

it.each([
  [0, '0B'],
  [1023, '1023B'],
  [1024, '1.00KB'],
  [2.5 * 1024 ** 2, '2.50MB'],
  [2048 * 1024 ** 3, '2048.00GB'],
])('writes %d bytes as %s', (bytes, text) => expect(sizeText(bytes)).toBe(text))
