import type { IncomingMessage, ServerResponse } from 'node:http'
import { beforeAll, expect, it } from 'vitest'
import { addComment, deleteComment, getComments, outStandardRhetoricContext, rhetoricRead, rhetoricReadPosition, standardRhetoricRankList, standardRhetoricRhetoricPageInfo, upReadRate } from '@/api/rhetoric'
import { createSortLinkApi } from '@/api/voiceShare'
import { personOf } from '../account/people'
import { asUser } from '../core/asUser'
import { followShortLink } from '../sharing/shortLinks'
import { scripts } from './scriptCentre'

type Ask = Awaited<ReturnType<typeof asUser>>
let chen: Ask, colleague: Ask, stranger: Ask, outsider: Ask
beforeAll(async () => {
  chen = await asUser('13600002085')
  colleague = await asUser('13600002102')
  stranger = await asUser('13600002112', '504')
  outsider = await asUser()
})

const SCRIPT = '6001'

/** Shares a script, opens its short link, and returns the parameters of the page that opens. */
async function share(ask: Ask, query: string): Promise<Record<string, string>> {
  const url = `http://localhost/#/plapp-aicard/marketing/details?type=outside&${query}`
  const { shortUrl } = await ask(createSortLinkApi, { url, appId: 'ipellow' })
  let location = ''
  const response = { writeHead: (_: number, headers: { Location: string }) => ({ end: () => location = headers.Location }) }
  await followShortLink({ method: 'GET' } as IncomingMessage, response as unknown as ServerResponse, new URL(shortUrl))
  return Object.fromEntries(new URLSearchParams(location.split('?')[1]))
}

it('shows outsiders only the part of a script that was shared with them', async () => {
  const { token } = await share(chen, `id=${SCRIPT}&tags=2&userId=101`)
  const { contexts = [] } = await outsider(outStandardRhetoricContext, { id: SCRIPT, tags: [], userId: '1', token })
  const shownLines = contexts.filter(({ rhetoricLevel }) => !rhetoricLevel)
  expect(shownLines.length).toBeGreaterThan(0)
  expect(shownLines.every(line => line.rhetoricContextTags?.includes(2) && !line.contextMp3File)).toBe(true)
  expect(contexts.map(({ rhetoricRank }) => rhetoricRank)).toEqual(contexts.map((_, at) => at))

  const lines = (await chen(outStandardRhetoricContext, { id: SCRIPT, tags: [] })).contexts!
  const hidden = lines.find(line => !line.rhetoricLevel && !line.rhetoricContextTags?.includes(2))!
  expect(await outsider(getComments, { contextId: shownLines[0]!.id, userId: '101', token })).toBeInstanceOf(Array)
  await expect(outsider(getComments, { contextId: hidden.id, userId: '101', token })).rejects.toMatchObject({ data: null })
  await expect(outsider(outStandardRhetoricContext, { id: '6002', tags: [], token })).rejects.toMatchObject({ data: null })
  await expect(outsider(outStandardRhetoricContext, { id: SCRIPT, tags: [] })).rejects.toMatchObject({ data: null })
  await expect(stranger(outStandardRhetoricContext, { id: SCRIPT, tags: [] })).rejects.toMatchObject({ data: null })
  expect(await share(stranger, `id=${SCRIPT}&tags=`)).not.toHaveProperty('token')
})

it('remembers how much of a script the user has read, and where they stopped', async () => {
  const open = async () => (await chen(outStandardRhetoricContext, { id: SCRIPT, tags: [], userId: '101' })).contexts!
  const line = (await open())[5]!
  for (const rate of [40, 0])
    await chen(upReadRate, { infoId: SCRIPT, rate })
  await chen(rhetoricRead, { rhetoricInfoId: SCRIPT, rhetoricContextId: line.id })

  expect(await chen(rhetoricReadPosition, { rhetoricInfoId: SCRIPT })).toEqual({ rhetoricContextId: line.id })
  const { content = [] } = await chen(standardRhetoricRhetoricPageInfo, { page: 1, size: 10 })
  expect(content.find(({ id }) => id === SCRIPT)).toMatchObject({ readRate: 40 })
  const reader = { id: '101', lookCount: 1, readRate: 40 / content.length }
  expect(await chen(standardRhetoricRankList, { page: 1, size: 10 })).toContainEqual(expect.objectContaining(reader))
})

it('hides the author of an anonymous comment, and lets only the author delete it', async () => {
  const { contexts = [] } = await chen(outStandardRhetoricContext, { id: SCRIPT, tags: [] })
  const line = contexts.findLast(({ commentCount }) => commentCount === 0)!
  const read = (ask: Ask) => ask(getComments, { contextId: line.id, userId: '101' })
  await chen(addComment, { contextId: line.id, comment: ' 先讲总价 ', ifAnon: 1 })

  const [[ownComment], [seenComment]] = [await read(chen), await read(colleague)]
  expect(ownComment).toMatchObject({ comment: '先讲总价', ifOwner: true })
  expect(seenComment).toMatchObject({ ifAnon: true, ifOwner: false })
  expect(seenComment).not.toHaveProperty('userName')
  await expect(colleague(deleteComment, { id: ownComment!.id })).rejects.toMatchObject({ data: null })
  await chen(deleteComment, { id: ownComment!.id })
  expect(await read(chen)).toEqual([])
})

it('opens a script whose writer has left every company', async () => {
  const writer = personOf(scripts.find(({ id }) => id === SCRIPT)!.userId)!
  writer.posts = []
  expect(await chen(outStandardRhetoricContext, { id: SCRIPT, tags: [] })).toMatchObject({ tenantId: '301', rhetoricInfoCreateByUser: { id: writer.id } })
})
