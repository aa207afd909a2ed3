import { expect, it } from 'vitest'
import { splitAtMentions, stillMentioned } from './mentions'

it.each([
  ['@陈婉清 在吗', ['陈婉清'], ['', '@陈婉清', ' 在吗']],
  ['@陈婉 和 @陈婉清', ['陈婉', '陈婉清'], ['', '@陈婉', ' 和 ', '@陈婉清', '']],
  ['@沈立 找 @沈立', ['沈立'], ['', '@沈立', ' 找 @沈立']],
  ['没有提到谁', ['沈立', ''], ['没有提到谁']],
])('marks the first mention of each name in "%s"', (text, nicks, pieces) => {
  expect(splitAtMentions(text, nicks)).toEqual(pieces)
})

it.each([
  ['@陈婉 和 @陈婉清 ', ['陈婉', '陈婉清']],
  ['@陈婉清 ', ['陈婉清']],
  ['在吗', []],
])('lists the picked colleagues whose names are still in "%s"', (text, nicks) => {
  const picked = ['陈婉', '陈婉清'].map(nick => ({ userID: nick, nick }))
  expect(stillMentioned(text, picked).map(({ nick }) => nick)).toEqual(nicks)
})
