import { toast, withLoading } from '@/kit/feedback'
import { download } from '@/kit/network'
import { whileHere } from '@/kit/pages'
import { openFile } from '@/kit/share'

/** Fetches the file that lies at an address and hands it to the phone, unless the user has gone on meanwhile. */
export function openDocument(address: Promise<string>): Promise<void> {
  return withLoading(async () => {
    const url = await whileHere(address)
    if (url)
      await whileHere(download(url)).then(file => file && openFile(file)).catch(() => toast('下载失败'))
  }, { mask: true })
}
