import { expect, it } from 'vitest'
import { chatList, chatSse, createChat, gagentId, pchatHistory } from '@/api/agent'
import { asUser } from '../core/asUser'

it('answers every question that the library assistant suggests, and saves each question at once', async () => {
  const chen = await asUser('13600002085')
  const { chatId, agentId } = await chen(createChat, { module: 'resource' })
  const { recommendQuestions = [], recommendPrompts = [] } = await chen(gagentId, { id: agentId })
  const questions = [...new Set([...recommendQuestions, ...recommendPrompts.map(({ alias }) => alias)])]
  const requests = questions.map(context => chen(chatSse, { chatId, context }))
  const history = () => chen(pchatHistory, { chatId, lastTime: Date.now() + 1, page: 1, size: 20 })
  await expect.poll(async () => (await history()).content?.length).toBe(questions.length)
  const answers = await Promise.all(requests)
  expect(questions.filter((_, at) => !answers[at]!.contextData?.length)).toEqual([])
  await expect(chen(chatSse, { chatId, context: '量子力学' })).resolves.toMatchObject({ contextData: [] })
})

it('answers a question that mentions a customer only by name', async () => {
  const chen = await asUser('13600002085')
  const { chatId } = await chen(createChat, { module: 'customer' })
  await expect(chen(chatSse, { chatId, context: '沈景行最近怎么样' })).resolves.toMatchObject({ context: { summary: expect.stringContaining('1位客户') } })
})

it('does not show a chat with the assistant in another company', async () => {
  const chen = await asUser('13600002085')
  const { chatId } = await chen(createChat, { module: 'customer' })
  await chen(chatSse, { chatId, context: '客户意向分布' })
  const elsewhere = await asUser('13600002085', '504')
  await expect(elsewhere(chatList, { module: 'customer' })).resolves.toEqual([])
})
