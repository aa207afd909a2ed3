import { expect, it } from 'vitest'
import { usePagedList } from './usePagedList'

it('ignores a page that arrives after the list was reset', async () => {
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

it('loads the first page again after a failed reset', async () => {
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
  ['ends after the last page', { content: Array.from({ length: 10 }), totalPages: '1' }, true],
  ['ends after a short page if the server gives no total', { content: Array.from({ length: 9 }) }, true],
  ['does not end after a full page', { content: Array.from({ length: 10 }) }, false],
])('%s', async (_, page, ends) => {
  const list = usePagedList(async () => page)
  await list.reset()
  expect(list.isCompleted).toBe(ends)
})

it('ends after a page without new rows if the server gives no total', async () => {
  const list = usePagedList(async () => ({ content: Array.from({ length: 12 }, (_, id) => ({ id })) }))
  await list.reset()
  await list.more()
  expect(list.isCompleted).toBe(true)
})

/** Opens a list and loads its first pages, with three rows each. The tests then change the rows on the server. */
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
  ['removed', async ({ server, list }) => {
    server.splice(1, 1)
    await list.remove(list.list[1]!)
  }, [1, 3, 4, 5, 6, 7, 8, 9, 10]],
  ['removed together with another one', async ({ server, list }) => {
    server.splice(0, 2)
    const [first, second] = list.list
    await Promise.all([list.remove(first!), list.remove(second!)])
  }, [3, 4, 5, 6, 7, 8, 9, 10, 11]],
  ['removed while the next page loads', async ({ server, list }) => {
    server.splice(0, 1)
    await Promise.all([list.more(), list.remove(list.list[0]!)])
  }, [2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12]],
  ['added on top', ({ server }) => server.unshift({ id: 0, seen: 0 }), [1, 2, 3, 4, 5, 6, 7, 8]],
])('neither skips nor repeats rows when a row is %s', async (_, change, expected) => {
  const pages = await readPages(2)
  await change(pages)
  if (!pages.list.isCompleted)
    await pages.list.more()
  expect(pages.ids()).toEqual(expected)
})

it('reloads the shown rows without moving them', async () => {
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

it('keeps the change or removal of a row made while the list reloads', async () => {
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

it('reloads a long list with few requests', async () => {
  let requestCount = 0
  const list = usePagedList(async ({ page, size }) => {
    requestCount++
    return { content: Array.from({ length: size }, (_, at) => (page - 1) * size + at), totalPages: 10000 / size }
  }, { size: 1 })
  await list.reset()
  while (list.list.length < 25)
    await list.more()
  requestCount = 0
  await list.refresh()
  await list.more()
  expect([requestCount, list.list]).toEqual([4, Array.from({ length: 31 }, (_, at) => at)])
})

it('reloads all rows of a long list, even if the server limits the page size', async () => {
  const list = usePagedList(async ({ page, size }) => {
    const rowCount = Math.min(size, 5)
    return { content: Array.from({ length: rowCount }, (_, at) => (page - 1) * rowCount + at), totalPages: 100 / rowCount }
  }, { size: 1 })
  await list.reset()
  while (list.list.length < 25)
    await list.more()
  await list.refresh()
  await list.more()
  expect(list.list).toEqual(Array.from({ length: 26 }, (_, at) => at))
})
