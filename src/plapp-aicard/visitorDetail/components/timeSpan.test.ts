import { expect, it } from 'vitest'
import { timeSpan } from './timeSpan'

it.each([
  ['within a day', '2024-03-05 09:05:00', '2024-03-05 10:30:00', '2024.3.5 09:05-10:30', '2024.3.5 9:5-10:30'],
  ['over midnight', '2024-03-05 23:50:00', '2024-03-06 00:20:00', '2024.3.5 23:50-3.6 00:20', '2024.3.5 23:50-3.6 00:20'],
  ['without an end', '2024-03-05 09:05:00', undefined, '2024.3.5 09:05', '2024.3.5 9:5'],
  ['without a start', undefined, '2024-03-05 10:30:00', '', ''],
])('writes a time span %s', (_, start, end, text, short) => {
  expect([timeSpan(start, end), timeSpan(start, end, true)]).toEqual([text, short])
})
