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

it('ends where no total is given and a further page brings nothing new', async () => {
  const list = usePagedList(async () => ({ content: Array.from({ length: 12 }, (_, id) => ({ id })) }))
  await list.reset()
  await list.more()
  expect(list.isCompleted).toBe(true)
})

/** A server whose rows come and go while somebody reads them, three a page. */
async function readPages(pages: number) {
  const server = Array.from({ length: 12 }, (_, at) => ({ id: at + 1, seen: 0 }))
  const list = usePagedList(async ({ page, size }) => ({
    content: server.slice((page - 1) * size, page * size).map(row => ({ ...row })),
    totalPages: Math.ceil(server.length / size),
    total: server.length,
  }), { size: 3 })
  await list.reset()
  for (let page = 1; page < pages; page++)
    await list.more()
  return { server, list, ids: () => list.list.map(({ id }) => id) }
}

type Given = Awaited<ReturnType<typeof readPages>>

it.each<[string, (given: Given) => unknown, number[]]>([
  ['taken out', async ({ server, list }) => {
    server.splice(1, 1)
    await list.remove(list.list[1]!)
  }, [1, 3, 4, 5, 6, 7, 8, 9, 10]],
  ['taken out twice, the second before the first is settled', async ({ server, list }) => {
    server.splice(0, 2)
    const [first, second] = list.list
    await Promise.all([list.remove(first!), list.remove(second!)])
  }, [3, 4, 5, 6, 7, 8, 9, 10, 11]],
  ['taken out while the next page is on its way', async ({ server, list }) => {
    server.splice(0, 1)
    await Promise.all([list.more(), list.remove(list.list[0]!)])
  }, [2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12]],
  ['added on top', ({ server }) => server.unshift({ id: 0, seen: 0 }), [1, 2, 3, 4, 5, 6, 7, 8]],
])('skips and doubles nobody when a row is %s', async (_, change, expected) => {
  const given = await readPages(2)
  await change(given)
  if (!given.list.isCompleted)
    await given.list.more()
  expect(given.ids()).toEqual(expected)
})

it('reads anew what stands there, with the rows in their places', async () => {
  const { server, list, ids } = await readPages(3)
  server.forEach(row => row.seen = 1)
  const refreshed = list.refresh()
  expect([list.loading, ids()]).toEqual([false, [1, 2, 3, 4, 5, 6, 7, 8, 9]])
  await refreshed
  expect([ids(), list.list.every(({ seen }) => seen === 1)]).toEqual([[1, 2, 3, 4, 5, 6, 7, 8, 9], true])

  server.forEach(row => row.seen = 2)
  await Promise.all([list.refresh(), list.more()])
  expect([ids().length, list.list.every(({ seen }) => seen === 2)]).toEqual([12, true])
})

it('leaves a row as it was changed, or out, while all of them were being read anew', async () => {
  const { server, list, ids } = await readPages(4)
  const changed = list.refresh()
  server[0]!.seen = 1
  list.list = list.list.map(row => row.id === 1 ? { ...row, seen: 1 } : row)
  await changed
  expect(list.list[0]!.seen).toBe(1)

  const refreshed = list.refresh()
  server.splice(0, 1)
  await Promise.all([refreshed, list.remove(list.list[0]!)])
  expect(ids()[0]).toBe(2)
})

it('comes back to the depth of a long list with few requests', async () => {
  let asked = 0
  const list = usePagedList(async ({ page, size }) => {
    asked++
    return { content: Array.from({ length: size }, (_, at) => (page - 1) * size + at), totalPages: 10000 / size }
  }, { size: 1 })
  await list.reset()
  while (list.list.length < 25)
    await list.more()
  asked = 0
  await list.refresh()
  await list.more()
  expect([asked, list.list]).toEqual([4, Array.from({ length: 31 }, (_, at) => at)])
})

it('comes back to the depth of a long list, though the server gives few rows at once', async () => {
  const list = usePagedList(async ({ page, size }) => {
    const given = Math.min(size, 5)
    return { content: Array.from({ length: given }, (_, at) => (page - 1) * given + at), totalPages: 100 / given }
  }, { size: 1 })
  await list.reset()
  while (list.list.length < 25)
    await list.more()
  await list.refresh()
  await list.more()
  expect(list.list).toEqual(Array.from({ length: 26 }, (_, at) => at))
})
