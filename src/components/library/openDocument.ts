import { toast, withLoading } from '@/kit/feedback'
import { download } from '@/kit/network'
import { whileHere } from '@/kit/pages'
import { openFile } from '@/kit/share'

/** Downloads the file at an address and opens it, unless the user has left the page meanwhile. */
export function openDocument(address: Promise<string>): Promise<void> {
  return withLoading(async () => {
    const url = await whileHere(address)
    if (url)
      await whileHere(download(url)).then(file => file && openFile(file)).catch(() => toast('下载失败'))
  }, { mask: true })
}
