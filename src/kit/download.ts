import type { LocalFile } from './files'
import type { Failure } from './network'
import { toFile } from './files'
import { isNative } from './native'
import { transfer } from './network'
import { decode } from './query'

export async function download(url: string): Promise<LocalFile> {
  const name = decode(new URL(url, location.href).pathname.split('/').pop()!)
  const address = isNative ? await (await import('./phoneFiles')).download(url, name) : url
  const { status, data } = await transfer({ method: 'GET', url: address, type: 'blob', isFile: true })
  if (status >= 400)
    throw { code: String(status), message: 'download refused' } satisfies Failure
  return toFile(data as Blob, name)
}
