import { expect, it } from 'vitest'
import { setSender } from '@/api/endpoint'
import { addMemo } from './addMemo'

const summary = '预算400万\n关注学区'

it.each([
  ['keeps what the user has written, also if the reminder is done', summary, '周六带看三房', `周六带看三房\n${summary}`],
  ['adds a text only once, also from a page that was opened anew', summary, `周六带看三房\n${summary}\n下午回电`, `周六带看三房\n下午回电\n${summary}`],
  ['changes nothing in the memo if the summary is still empty', '', '周六带看三房\n\n下午回电', '周六带看三房\n\n下午回电'],
])('%s', async (_, text, memo, expected) => {
  let saved = ''
  setSender(async ({ method, input }) => {
    if (method === 'POST')
      saved = (input as { memo: string }).memo
    return { code: '0', data: { id: '1', memo, done: 1 } }
  })
  await addMemo('11012', text, '2027-01-05 10:00:00')
  expect(saved).toBe(expected)
})
