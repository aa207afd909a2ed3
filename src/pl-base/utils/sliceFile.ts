import type { Envelope } from '@/api/endpoint'
import type { UploadPlan } from '@/api/file'
import type { LocalFile } from '@/kit/files'
import { succeeded } from '@/api/endpoint'
import { fileUploadComplete, uploadPre } from '@/api/file'
import { isTimeout, putPart, waitBeforeRetry } from '@/kit/network'

export const MIB = 1024 * 1024

export interface SliceOptions {
  file: LocalFile
  /** Size of a part in bytes. */
  fileSize?: number
  /** How many parts may be under way at once. */
  maxErupt?: number
  /** How often a part is tried, the first time included. */
  retry?: number
  isPrivate?: boolean
  /** Called with the share that has been uploaded, such as "0.2500". */
  stepCallback?: (share: string) => void
}

export type Uploaded = Pick<UploadPlan, 'fileId' | 'uploadId' | 'previewUrl'>
export type UploadOutcome = Omit<Envelope, 'data'> & { data?: Uploaded | null }

/** Eight parts at once are too many for a slow connection. So the upload starts with two parts at once. For each part that arrives within `QUICK_MS`, one more may run at the same time. */
const INITIAL_CONCURRENCY = 2
const QUICK_MS = 10000

/** Uploads a file in parts directly to the file storage. Never rejects: the result shows whether the upload succeeded. After a failure, the file can be sent again. */
export async function sliceFileUpload(options: SliceOptions): Promise<UploadOutcome> {
  const { file, fileSize = 5 * MIB, maxErupt = 8, retry = 3, isPrivate = true, stepCallback = () => {} } = options
  const refusals: [refused: boolean, msg: string][] = [
    [!file.size, '文件内容为空'],
    [!(fileSize >= MIB), '文件分片大小最小1M'],
    [!(maxErupt > 0), '文件分片最大并发数无效'],
    [!(retry > 0), '文件分片失败重试次数无效'],
  ]
  const [, msg] = refusals.find(([refused]) => refused) ?? []
  if (msg)
    return { code: '-1', msg }

  const partNumber = Math.ceil(file.size / fileSize)
  const extension = file.name.match(/\.[^.]*$/)?.[0] ?? ''
  const planned = await uploadPre({ filename: `/${file.name}`, extension, fileSize: file.size, partNumber, isPrivate })
  if (!succeeded(planned))
    return planned
  const { preSignedUrls, headers, ...stored } = planned.data

  try {
    await sendParts({ file, fileSize, maxErupt, retry, stepCallback }, preSignedUrls, headers)
  }
  catch {
    return { code: '-1002', msg: '单个分片上传失败' }
  }
  const merged = await fileUploadComplete([stored.fileId])
  return succeeded(merged) ? { ...merged, data: stored } : merged
}

/** Rejects as soon as one part has failed at its last try. No further part starts then. */
function sendParts(
  { file, fileSize, maxErupt, retry, stepCallback }: Required<Omit<SliceOptions, 'isPrivate'>>,
  urls: string[],
  headers: UploadPlan['headers'],
): Promise<void> {
  const partAt = (at: number) => file.slice(at * fileSize, Math.min((at + 1) * fileSize, file.size))
  const waiting = urls.map((_, at) => ({ at, tries: 0 }))
  let maxConcurrency = maxErupt
  let concurrency = Math.min(INITIAL_CONCURRENCY, maxConcurrency)
  let underWay = 0
  let arrived = 0
  let hasFailed = false

  return new Promise((resolve, reject) => {
    async function send(part: typeof waiting[number]): Promise<void> {
      underWay++
      const begun = performance.now()
      try {
        const { status, data } = await putPart(urls[part.at]!, await partAt(part.at), headers)
        // A Wi-Fi network that wants a sign-in first accepts every part, and answers with its own page. The storage has received nothing.
        if (status >= 300 || /<html/i.test(String(data)))
          throw new Error(`part refused with ${status}`)
        stepCallback((++arrived / urls.length).toFixed(4))
        if (performance.now() - begun < QUICK_MS)
          concurrency = Math.min(concurrency + 1, maxConcurrency)
      }
      catch (error) {
        if (isTimeout(error))
          concurrency = maxConcurrency = Math.min(maxConcurrency, Math.ceil(underWay / 2))
        await repeat(part, error)
      }
      underWay--
      sendNext()
    }

    async function repeat(part: typeof waiting[number], error: unknown): Promise<void> {
      if (++part.tries >= retry) {
        hasFailed = true
        return reject(error)
      }
      await waitBeforeRetry(part.tries)
      waiting.unshift(part)
    }

    function sendNext(): void {
      if (arrived === urls.length)
        resolve()
      if (hasFailed)
        return
      while (underWay < concurrency && waiting.length)
        send(waiting.shift()!)
    }
    sendNext()
  })
}
