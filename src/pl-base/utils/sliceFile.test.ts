import type { SliceOptions } from './sliceFile'
import { expect, it, vi } from 'vitest'
import { setSender } from '@/api/endpoint'
import { fileUploadComplete, uploadPre } from '@/api/file'
import { toFile } from '@/kit/files'
import { MIB, sliceFileUpload } from './sliceFile'

const transport = vi.hoisted(() => ({
  putPart: vi.fn(),
  waitBeforeRetry: vi.fn(async () => {}),
  isTimeout: (reason: { message: string }) => reason.message === 'timeout',
}))
vi.mock('@/kit/network', () => transport)

interface Case extends Omit<SliceOptions, 'file'> {
  title: string
  size: number
  /** Whether a try of a part fails; tries count from 1. */
  fails?: (part: number, tries: number) => unknown
  refuses?: typeof uploadPre | typeof fileUploadComplete
  code: string
  msg?: string
  /** The tries that reach the storage. */
  puts: number
  /** How many merge calls are made. */
  merges: number
}

const cases: Case[] = [
  { title: 'sends a shorter last part', size: 2.5 * MIB, code: '0', puts: 3, merges: 1 },
  { title: 'sends a small file in one part', size: 1, code: '0', puts: 1, merges: 1 },
  { title: 'tries a part again', size: 3 * MIB, fails: (part, tries) => part === 1 && tries < 3, code: '0', puts: 5, merges: 1 },
  { title: 'fails after the last try of a part', size: 2 * MIB, maxErupt: 1, fails: part => part === 0, code: '-1002', msg: '单个分片上传失败', puts: 3, merges: 0 },
  { title: 'tries a part once if `retry` is 1', size: 4 * MIB, maxErupt: 1, retry: 1, fails: part => part === 1, code: '-1002', msg: '单个分片上传失败', puts: 2, merges: 0 },
  { title: 'refuses an empty file', size: 0, code: '-1', msg: '文件内容为空', puts: 0, merges: 0 },
  { title: 'refuses a part size below 1 MB', size: MIB, fileSize: MIB / 2, code: '-1', msg: '文件分片大小最小1M', puts: 0, merges: 0 },
  { title: 'returns why an upload is refused', size: MIB, refuses: uploadPre, code: '7', msg: 'no', puts: 0, merges: 0 },
  { title: 'returns why joining the parts failed', size: MIB, refuses: fileUploadComplete, code: '7', msg: 'no', puts: 1, merges: 1 },
]

it.each(cases)('$title', async ({ size, fails, refuses, code, msg, puts, merges, title, ...options }) => {
  const calls: string[] = []
  setSender(async ({ url, input }) => {
    calls.push(url)
    if (url === refuses?.path)
      return { code: '7', msg: 'no', data: null }
    const { partNumber = 0 } = input as { partNumber?: number }
    const preSignedUrls = Array.from({ length: partNumber }, (_, at) => String(at))
    return { code: '0', data: { fileId: 'f1', uploadId: 'u1', previewUrl: '/f1', preSignedUrls, headers: { signed: 'yes' } } }
  })
  const tries: number[] = []
  const arrived: Blob[] = []
  transport.putPart.mockReset().mockImplementation(async (url: string, part: Blob, headers: object) => {
    const at = Number(url)
    tries[at] = (tries[at] ?? 0) + 1
    expect(headers).toEqual({ signed: 'yes' })
    if (fails?.(at, tries[at]))
      return tries[at] % 2 ? { status: 200, data: '<html>Wi-Fi</html>' } : Promise.reject({ message: 'network error' })
    arrived[at] = part
    return { status: 200 }
  })
  const content = new Blob([new Uint8Array(size).map((_, at) => at % 251)])
  const shares: string[] = []

  const outcome = await sliceFileUpload({ file: toFile(content, 'a.b.jpg'), fileSize: MIB, stepCallback: share => shares.push(share), ...options })

  expect(outcome).toMatchObject({ code, ...msg && { msg } })
  expect(transport.putPart).toHaveBeenCalledTimes(puts)
  expect(calls.filter(url => url === fileUploadComplete.path)).toHaveLength(merges)
  if (code === '0') {
    expect(outcome.data).toEqual({ fileId: 'f1', uploadId: 'u1', previewUrl: '/f1' })
    expect(await new Blob(arrived).arrayBuffer()).toEqual(await content.arrayBuffer())
    expect(shares.at(-1)).toBe('1.0000')
  }
  else {
    // After a failure there must be no `data` that looks like that of an uploaded file.
    expect(outcome.data ?? undefined).toBeUndefined()
  }
})

it('uploads at most eight parts at once, and starts no more after a failure', async () => {
  setSender(async () => ({ code: '0', data: { fileId: 'f1', preSignedUrls: Array.from({ length: 40 }, (_, at) => String(at)), headers: {} } }))
  // This part starts only after eight parts have been under way at once.
  const broken = '14'
  let underWay = 0
  let most = 0
  transport.putPart.mockReset().mockImplementation(async (url: string) => {
    most = Math.max(most, ++underWay)
    await new Promise(resolve => setTimeout(resolve, url === broken ? 1 : 5))
    underWay--
    return { status: url === broken ? 500 : 200 }
  })
  const { code } = await sliceFileUpload({ file: toFile(new Blob([new Uint8Array(40 * MIB)]), 'long.m4a'), fileSize: MIB, retry: 1 })
  const started = transport.putPart.mock.calls.length
  await new Promise(resolve => setTimeout(resolve, 30))
  expect({ code, most, later: transport.putPart.mock.calls.length - started }).toEqual({ code: '-1002', most: 8, later: 0 })
})

it('uploads fewer parts at once after a timeout', async () => {
  setSender(async () => ({ code: '0', data: { fileId: 'f1', preSignedUrls: Array.from({ length: 24 }, (_, at) => String(at)), headers: {} } }))
  let underWay = 0
  let timeouts = 0
  let unlearned = 0
  // This connection can carry only four parts at a time.
  transport.putPart.mockReset().mockImplementation(async () => {
    const isTooMuch = ++underWay > 4
    unlearned += Number(isTooMuch && timeouts > 0)
    await new Promise(resolve => setTimeout(resolve, 2))
    underWay--
    timeouts += Number(isTooMuch)
    return isTooMuch ? Promise.reject({ message: 'timeout' }) : { status: 200 }
  })
  const { code } = await sliceFileUpload({ file: toFile(new Blob([new Uint8Array(24 * MIB)]), 'long.m4a'), fileSize: MIB })
  expect({ code, unlearned }).toEqual({ code: '0', unlearned: 0 })
  expect(timeouts).toBeGreaterThan(0)
})
