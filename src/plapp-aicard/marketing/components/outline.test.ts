import type { ScriptLine } from '@/api/rhetoric'
import { expect, it } from 'vitest'
import { findHiddenIds, unfoldTo } from './outline'

const line = (id: string, rhetoricParentId: string) => ({ id, rhetoricParentId }) as ScriptLine
const lines = [line('title', '0'), line('part', 'title'), line('note', 'part'), line('said', 'part'), line('other', '0'), line('more', 'other')]

it.each([
  [['title'], ['part', 'note', 'said']],
  [['part'], ['note', 'said']],
  [['part', 'title'], ['part', 'note', 'said']],
  [[], []],
])('hides the lines below the folded lines %j', (folded, hidden) => {
  expect([...findHiddenIds(new Set(folded), lines)]).toEqual(hidden)
})

it('unfolds the line that the user goes to, and keeps other lines folded', () => {
  expect([...unfoldTo(new Set(['title', 'part', 'other']), lines, 'part')]).toEqual(['other'])
})
