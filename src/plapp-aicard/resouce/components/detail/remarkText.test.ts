import { expect, it } from 'vitest'
import { addMentioned, insertMentions, readMentions, removeBrokenMention } from './remarkText'

const users = [{ userId: '1', userName: '陈婉' }, { userId: '2', userName: '陈婉清' }, { userId: '3', userName: '陈婉' }, { userId: '4', userName: '沈立' }]

it('puts the chosen names before the text, in place of the "@"', () => {
  expect(insertMentions('讲得好@', users.slice(1, 2))).toBe('@陈婉清 讲得好')
})

it.each([
  ['@', '3'],
  ['@陈婉 @沈立 @', '1,4,3'],
])('keeps earlier mentions whose names are still in "%s"', (text, ids) => {
  const [one, , namesake, other] = users
  expect(addMentioned(text, [one!, other!], [namesake!]).map(({ userId }) => userId).join()).toBe(ids)
})

it.each([
  ['好 @沈立 ', '好 @沈立', '好 '],
  ['好 @别人 ', '好 @别人', '好 @别人'],
  ['@沈立 好', '@沈立 ', '@沈立 '],
])('when the user changes %j to %j, leaves %j', (before, now, left) => expect(removeBrokenMention(before, now, users)).toBe(left))

it.each([
  ['@陈婉清 讲得好', '2', '讲得好'],
  ['@陈婉 @陈婉清 看看', '2,1,3', '看看'],
  ['@沈立 ', '4', ''],
  ['没有提到谁', '', '没有提到谁'],
])('reads the mentions in %j', (text, toUserId, rest) => expect(readMentions(text, users)).toEqual({ toUserId, text: rest }))
