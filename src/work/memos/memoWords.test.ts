import { expect, it } from 'vitest'
import { merged } from './memoWords'

const words = (memo: string, reminderTime = '') => ({ memo, reminderTime })
const before = words('回电')

it.each([
  ['nobody else wrote', { own: words('回电，带合同'), before }, before, words('回电，带合同')],
  ['the last try arrived', { own: words('回电，带合同'), before, tried: words('回电，带') }, words('回电，带'), words('回电，带合同')],
  ['a colleague wrote', { own: words('带合同'), before }, words('已回电'), words('已回电\n带合同')],
  ['a colleague wrote while this one went on', { own: words('回电，带合同'), before }, words('回电\n已约'), words('回电，带合同\n已约')],
  ['a line was added here', { own: words('回电\n约周六'), before }, words('已回电'), words('已回电\n约周六')],
  ['the server keeps no space at the end', { own: words('回电 带合同'), before: words('回电 ') }, before, words('回电 带合同')],
  ['a colleague wrote, and only the reminder was set here', { own: words('回电', '2026-06-01 10:00:00'), before }, words('已回电'), words('已回电', '2026-06-01 10:00:00')],
  ['a colleague set another reminder', { own: words('回电', '2026-06-01 10:00:00'), before }, words('回电', '2026-06-02 10:00:00'), words('回电', '2026-06-02 10:00:00')],
])('joins an unsent memo with the stored one when %s', (_, unsent, now, expected) => {
  expect(merged(unsent, now)).toEqual(expected)
})
