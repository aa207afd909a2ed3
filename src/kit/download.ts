import type { LocalFile } from './files'
import type { Failure } from './network'
import { toFile } from './files'
import { isNative } from './native'
import { refreshCachedFile, transfer } from './network'
import { decode } from './query'

/** Some Wi-Fi networks answer every request with their sign-in page until the user has signed in: that page is not the file. */
const isSignInPage = async (data: Blob, name: string) => !/\.html?$/i.test(name) && /^\s*<(?:!doctype )?html/i.test(await data.slice(0, 100).text())

export async function download(url: string): Promise<LocalFile> {
  const name = decode(new URL(url, location.href).pathname.split('/').pop()!)
  const address = isNative ? await (await import('./phoneFiles')).download(url, name) : url
  const read = () => transfer({ method: 'GET', url: address, type: 'blob', isFile: true })
  const { status, data } = await read().catch(() => refreshCachedFile(address).then(read))
  if (status >= 400 || await isSignInPage(data as Blob, name))
    throw { code: String(status), message: 'download refused' } satisfies Failure
  return toFile(data as Blob, name)
}
