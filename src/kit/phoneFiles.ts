import type { LocalFile } from './files'
import type { WebPage } from './share'
import { Capacitor } from '@capacitor/core'
import { FileTransfer } from '@capacitor/file-transfer'
import { FileViewer } from '@capacitor/file-viewer'
import { Directory, Filesystem } from '@capacitor/filesystem'
import { Share } from '@capacitor/share'
import { waitForUser } from './app'
import { platform } from './native'
import { toBase64 } from './phoneHttp'

const PIECE = 4 * 1024 * 1024

/** Slashes are replaced, because a file name from outside must not lead out of the folder. */
const getCacheLocation = (name: string) => ({ path: name.replace(/[/\\]/g, '_'), directory: Directory.Cache })

/** Other apps can read only real files, not data in the web view. The file is written piece by piece, because a long recording would fill the memory. */
async function writeToCache(file: LocalFile): Promise<string> {
  const place = getCacheLocation(file.name)
  const { uri } = await Filesystem.writeFile({ ...place, data: await toBase64(await file.slice(0, PIECE)) })
  for (let from = PIECE; from < file.size; from += PIECE)
    await Filesystem.appendFile({ ...place, data: await toBase64(await file.slice(from, from + PIECE)) })
  return uri
}

/** The user may have put the phone away while the file was being fetched. */
async function writeForUser(file: LocalFile): Promise<string> {
  const path = await writeToCache(file)
  await waitForUser()
  return path
}

export const open = async (file: LocalFile) => FileViewer.openDocumentFromLocalPath({ path: await writeForUser(file) })
export const share = async (file: LocalFile) => Share.share({ files: [await writeForUser(file)] })

/** Sends the link to a web page, or a text. False if WeChat is not installed. */
export async function sendToWechat(what: WebPage | string): Promise<boolean> {
  const { CapacitorWechat } = await import('@capgo/capacitor-wechat')
  const { installed } = await CapacitorWechat.isInstalled()
  if (installed)
    await CapacitorWechat.share({ scene: 0, ...typeof what === 'string' ? { type: 'text', text: what } : { type: 'link', link: what.url, title: what.title, description: what.text } })
  return installed
}

/** Returns the address at which the web view can read the file. */
export async function download(url: string, name: string): Promise<string> {
  const { uri } = await Filesystem.getUri(getCacheLocation(name))
  // Android does not decode the path: it would write "%20" into the file's name, and then not find the file.
  await FileTransfer.downloadFile({ url, path: platform === 'android' ? decodeURIComponent(uri) : uri })
  return Capacitor.convertFileSrc(uri)
}

export async function cacheSize(path = ''): Promise<number> {
  const { files } = await Filesystem.readdir({ path, directory: Directory.Cache })
  const sizes = await Promise.all(files.map(({ type, name, size }) => type === 'directory' ? cacheSize(`${path}/${name}`) : size))
  return sizes.reduce((sum, size) => sum + size, 0)
}

const DAY_MS = 24 * 3600000

/** Photos, and files that were fetched, opened or shared, stay in the cache, because another app may still be reading them. Removes those of former days: many phones never empty the cache by themselves. */
export async function removeOldFiles(): Promise<void> {
  const { files } = await Filesystem.readdir({ path: '', directory: Directory.Cache })
  const old = files.filter(({ type, mtime }) => type === 'file' && mtime < Date.now() - DAY_MS)
  await Promise.allSettled(old.map(({ name }) => Filesystem.deleteFile({ path: name, directory: Directory.Cache })))
}
