import { expect, it } from 'vitest'
import { setSender } from '@/api/endpoint'
import { services } from '@/api/services'
import { toTime } from '@/utils/date'
import { createConversation } from './conversation'

it('accepts no question before the chat is open, and shows answers with missing parts', async () => {
  const answers: Record<string, unknown> = {
    '/chat/open': { chatId: '1', agentId: '2' },
    '/agent/2': { id: '2', name: '客户小助理' },
    '/chat/sse': { contextId: '3', context: '首付两成', contextData: null },
    '/chat/context/history': { content: [{ role: 'assistant', context: '均价三万二', contextData: [{ type: 'list', subType: 'customer', data: null }], lastTime: 1 }] },
  }
  setSender(async ({ url }) => ({ code: '0', data: answers[url.replace(services.AIAGENT, '')] ?? {} }))
  const conversation = createConversation({ module: 'customer' })
  expect(conversation.ask('首付多少？')).toBe(false)

  await conversation.open()
  expect(conversation.ask(' ')).toBe(false)
  expect(conversation.ask('首付多少？')).toBe(true)
  await expect.poll(() => conversation.entries.map(({ kind, text }) => [kind, text])).toEqual([
    ['greeting', expect.any(String)],
    ['mine', '首付多少？'],
    ['answer', '首付两成'],
  ])
  await expect.poll(() => conversation.past).toMatchObject([{ text: '均价三万二', blocks: [] }])
})

it('shows a new visit summary and one from the history in the same way', async () => {
  const summary = { summary: '本周来访两次', details: [{ visitId: '9', description: '看了样板间' }] }
  const blocks = [{ type: 'markdown', data: { content: '均价三万二' } }]
  const answers: Record<string, unknown> = {
    '/chat/open': { chatId: '1', agentId: '2' },
    '/agent/2': { id: '2', name: '客户小助理' },
    '/chat/sse': { contextId: '3', type: 'visit', context: summary },
    '/chat/context/history': { content: [
      { role: 'assistant', context: summary, lastTime: '2026-12-30 10:30:00' },
      { role: 'assistant', context: null, contextData: blocks, lastTime: 1 },
    ] },
  }
  setSender(async ({ url }) => ({ code: '0', data: answers[url.replace(services.AIAGENT, '')] ?? {} }))
  const conversation = createConversation({ module: 'customer' })
  await conversation.open()
  conversation.ask('小结')
  await expect.poll(() => conversation.entries.at(-1)).toMatchObject({ kind: 'visits', visits: summary })
  await expect.poll(() => conversation.past).toMatchObject([
    { kind: 'answer', blocks },
    { kind: 'visits', visits: summary, time: toTime('2026-12-30 10:30') },
  ])
})
