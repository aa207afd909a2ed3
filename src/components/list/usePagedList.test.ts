import { expect, it } from 'vitest'
import { usePagedList } from './usePagedList'

it('drops the page that a reset has overtaken', async () => {
  const answers: ((content: string[]) => void)[] = []
  const list = usePagedList<string>(() => new Promise(resolve => answers.push(content => resolve({ content, totalPages: 3 }))))
  const first = list.reset()
  answers[0]!(['all'])
  await first

  const more = list.more()
  const reset = list.reset({ clear: true })
  answers[2]!(['followed'])
  answers[1]!(['all, page 2'])
  await Promise.all([more, reset])
  expect(list.list).toEqual(['followed'])

  const next = list.more()
  answers[3]!(['followed, page 2'])
  await next
  expect(list.list).toEqual(['followed', 'followed, page 2'])
})

it('begins again at the first page after a reset that failed', async () => {
  let filter = 'all'
  const list = usePagedList(async ({ page }) => filter ? { content: [`${filter} ${page}`], totalPages: 9 } : Promise.reject(new Error('refused')))
  await list.reset()
  await list.more()
  filter = ''
  await list.reset()
  expect([list.failed, ...list.list]).toEqual([true, 'all 1', 'all 2'])
  filter = 'followed'
  await list.more()
  expect(list.list).toEqual(['followed 1'])
})

it.each([
  ['by the number of pages', { content: Array.from({ length: 10 }), totalPages: '1' }, true],
  ['by a short page where no total is given', { content: Array.from({ length: 9 }) }, true],
  ['not by a full one', { content: Array.from({ length: 10 }) }, false],
])('ends %s', async (_, page, ends) => {
  const list = usePagedList(async () => page)
  await list.reset()
  expect(list.isCompleted).toBe(ends)
})
