import { expect, it } from 'vitest'
import { cutByWidth, firstCharacters } from './text'

it.each([
  ['abcdefghijklmnopqrstuvwxy', 20, 'abcdefghijklmnopqrs'],
  ['云栖江湾销售一组交流群', 20, '云栖江湾销售一组交'],
  ['周启航许静宜陈婉清', 14, '周启航许静宜'],
  ['周末看房👍👍', 12, '周末看房👍'],
  ['短', 14, '短'],
])('cuts "%s" to a width below %i', (text, limit, kept) => {
  expect(cutByWidth(text, limit)).toBe(kept)
})

it('cuts a name behind an emoji, not within it', () => {
  expect(firstCharacters('林太太👍推荐', 4)).toBe('林太太👍')
})
