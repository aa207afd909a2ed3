import type { NewRemark } from '@/api/recording'
import { expect, it } from 'vitest'
import { NO_ANSWER, setSender } from '@/api/endpoint'
import { commentarySave } from '@/api/recording'
import { useRemarks } from './useRemarks'

it('adds a remark to the right sentence, even if the same words were said twice', async () => {
  const text = '好的'
  const commentaryList = [{ commentaryId: 'c1', type: 2, text, startTime: 1000 }, { commentaryId: 'c2', type: 2, text, startTime: 9000 }]
  const sent: unknown[] = []
  setSender(async ({ url, input }) => {
    if (url === commentarySave.path)
      sent.push((input as { commentaryText: object }).commentaryText)
    return { code: '0', data: url.includes('/text/list/') ? { commentaryList } : [] }
  })
  const { send } = useRemarks('2001')
  for (const startTime of [9000, 5000])
    await send({ name: '客户', text, startTime, endTime: startTime + 500 }, { toUserId: '', text: '记下' })
  expect(sent).toMatchObject([{ audioId: '2001', commentaryId: 'c2' }, { commentaryId: '', text, startTime: 5000, endTime: 5500 }])
})

it('treats a remark as sent if the server has it, even without an answer', async () => {
  const remarks: object[] = [{ userInfo: {}, text: '记下' }]
  const lost = { code: NO_ANSWER, data: null }
  let arrives = false
  setSender(async ({ url, input }) => {
    if (url !== commentarySave.path)
      return { code: '0', data: url.includes('/text/list/') ? { commentaryList: [{ commentaryId: 'c1', type: 1 }] } : [...remarks] }
    if (arrives)
      remarks.push({ userInfo: {}, ...(input as NewRemark).commentaryInfo })
    return lost
  })
  const { send } = useRemarks('2001')
  const again = () => send(undefined, { toUserId: '', text: '记下' })
  expect(await again()).toBe(false)
  arrives = true
  expect(await again()).toBe(true)
})
