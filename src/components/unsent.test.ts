import { beforeEach, expect, it, vi } from 'vitest'
import { nextTick, ref } from 'vue'
import { unsent, useDraft } from './unsent'

let user = 'chen'
const stored = new Map<string, unknown>()
vi.mock('@/kit/storage', () => ({ get: (key: string) => stored.get(key), set: (key: string, value: unknown) => stored.set(key, value), remove: (key: string) => stored.delete(key) }))
vi.mock('@/pl-base/utils/storage', () => ({ persistPrefix: '', getWriterKey: () => user }))

beforeEach(() => stored.clear())

it('keeps a separate draft for each customer and user', async () => {
  const customer = ref('first')
  const words = useDraft(customer)
  words.value = '只看三房'
  customer.value = 'second'
  await nextTick()
  expect(words.value).toBe('')
  customer.value = 'first'
  expect(words.value).toBe('只看三房')
  user = 'lin'
  expect(unsent('first').read()).toBeUndefined()
  user = 'chen'
  words.value = ''
  expect(stored.size).toBe(0)
})

it('starts with the saved text, and keeps a draft only if it differs', () => {
  const edit = () => useDraft('essay', () => '旧稿')
  const words = edit()
  expect(words.value).toBe('旧稿')
  words.value = '新稿'
  expect(edit().value).toBe('新稿')
  words.value = '旧稿'
  expect(stored.size).toBe(0)
})

it('drops a sent text, but not the next one, which the user has begun on a second page', () => {
  const [first, second] = [useDraft('customer'), useDraft('customer')]
  first.value = '第一条'
  second.value = '第二条'
  first.value = ''
  expect(useDraft('customer').value).toBe('第二条')
})
