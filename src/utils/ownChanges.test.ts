import { expect, it } from 'vitest'
import { mergeFields, mergeLists } from './ownChanges'

it('lays only the own changes on what others have saved', () => {
  const before = { budget: '500万', rooms: ['三房'], note: '' }
  const own = { ...before, rooms: ['三房', '四房'] }
  expect(mergeFields(before, own, { ...before, budget: '300万', note: '急' })).toEqual({ budget: '300万', rooms: ['三房', '四房'], note: '急' })
})

it.each([
  ['both add', 'ab', 'abc', 'abd', 'abdc'],
  ['both remove', 'abc', 'bc', 'ab', 'b'],
  ['one removes what the other moves', 'abc', 'cba', 'bc', 'cb'],
  ['only the others move', 'abc', 'abcd', 'cba', 'cbad'],
  ['both move', 'abc', 'bac', 'cab', 'bac'],
  ['both add the same', 'a', 'ab', 'ab', 'ab'],
])('joins two versions of a list when %s', (_, before, own, now, expected) => {
  expect(mergeLists([...before], [...own], [...now]).join('')).toBe(expected)
})
