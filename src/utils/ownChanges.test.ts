import { expect, it } from 'vitest'
import { mergeFields, mergeLists, mergeRecords } from './ownChanges'

it('merges only the user\'s own changes into the saved version', () => {
  const base = { budget: '500万', rooms: ['三房'], note: '' }
  const local = { ...base, rooms: ['三房', '四房'] }
  expect(mergeFields(base, local, { ...base, budget: '300万', note: '急' })).toEqual({ budget: '300万', rooms: ['三房', '四房'], note: '急' })
})

it.each([
  ['both sides add', 'ab', 'abc', 'abd', 'abdc'],
  ['both sides remove', 'abc', 'bc', 'ab', 'b'],
  ['one side removes an entry that the other moves', 'abc', 'cba', 'bc', 'cb'],
  ['only the other side moves entries', 'abc', 'abcd', 'cba', 'cbad'],
  ['both sides move entries', 'abc', 'bac', 'cab', 'bac'],
  ['both sides add the same entry', 'a', 'ab', 'ab', 'ab'],
])('merges two versions of a list when %s', (_, base, local, remote, expected) => {
  expect(mergeLists([...base], [...local], [...remote]).join('')).toBe(expected)
})

it('merges moved, changed, added and removed records into the saved list', () => {
  const records = (text: string) => text.split(' ').map(([id, show, note]) => ({ id, show, note }))
  const [base, local, remote] = ['a10 b10 c10 d10', 'b10 a00 d10 e10', 'a11 b10 c11 d11 f10'].map(records)
  expect(mergeRecords(({ id }) => id!, base!, local!, remote!)).toEqual(records('b10 a01 d11 e10 f10'))
})
