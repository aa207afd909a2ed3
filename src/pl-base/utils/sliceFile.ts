import type { Envelope } from '@/api/endpoint'
import type { UploadPlan } from '@/api/file'
import type { LocalFile } from '@/kit/files'
import { succeeded } from '@/api/endpoint'
import { fileUploadComplete, uploadPre } from '@/api/file'
import { putPart } from '@/kit/network'

export const MIB = 1024 * 1024

export interface SliceOptions {
  file: LocalFile
  /** Size of a part in bytes. */
  fileSize?: number
  /** The most parts under way at once. */
  maxErupt?: number
  /** How often a part is tried, the first time included. */
  retry?: number
  isPrivate?: boolean
  /** Hears the share that has arrived, as "0.2500". */
  stepCallback?: (share: string) => void
}

export type Uploaded = Pick<UploadPlan, 'fileId' | 'uploadId' | 'previewUrl'>
export type UploadOutcome = Omit<Envelope, 'data'> & { data?: Uploaded | null }

/** Sends a file in parts straight to the storage. Never rejects: the outcome says how it went, and the file can be sent again. */
export async function sliceFileUpload({ file, fileSize = 5 * MIB, maxErupt = 8, retry = 3, isPrivate = true, stepCallback = () => {} }: SliceOptions): Promise<UploadOutcome> {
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

/** Rejects as soon as one part has failed for good; no further part starts then. */
async function sendParts({ file, fileSize, maxErupt, retry, stepCallback }: Required<Omit<SliceOptions, 'isPrivate'>>, urls: string[], headers: UploadPlan['headers']): Promise<void> {
  let next = 0
  let arrived = 0
  let over = false

  async function send(at: number, tries = 1): Promise<void> {
    if (over)
      throw new Error('another part has failed')
    try {
      const { status } = await putPart(urls[at]!, await file.slice(at * fileSize, Math.min((at + 1) * fileSize, file.size)), headers)
      if (status >= 300)
        throw new Error(`part refused with ${status}`)
    }
    catch (error) {
      if (tries >= retry)
        throw error
      await send(at, tries + 1)
    }
  }

  async function sendNext(): Promise<void> {
    while (next < urls.length) {
      await send(next++)
      stepCallback((++arrived / urls.length).toFixed(4))
    }
  }

  try {
    await Promise.all(Array.from({ length: Math.min(maxErupt, urls.length) }, sendNext))
  }
  finally {
    over = true
  }
}
