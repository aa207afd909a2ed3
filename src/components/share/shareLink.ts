import type { WebPage } from '@/kit/share'
import { getCollaborateLinkApi } from '@/api/collaborate'
import { createSortLinkApi, OUT_AUDIO_STREAM } from '@/api/voiceShare'
import { copy } from '@/kit/device'
import { toast } from '@/kit/feedback'
import { withQuery } from '@/kit/query'
import { share } from '@/kit/share'
import { appConfig } from '@/pl-base/config'
import { confirm } from '../popup/confirm'

/** The address of the website that shows shared pages. In the local environment, it is the app's own address. */
const site = () => appConfig.share ?? `${location.origin}/#/`

/** The address at which one of our pages opens in a browser. */
export const shareAddress = (path: string, query: object) => site() + withQuery(path, query)

const shorten = async (url: string) => (await createSortLinkApi({ url, appId: 'ipellow' })).shortUrl

/** A short address at which one of our pages opens for people without a login. */
export const createShareLink = (path: string, query: object) => shorten(shareAddress(path, query))

/** The address of a customer's page, for people who get the link. The local back end has no website, and returns only the path. */
export async function customerLink(collaborateId: string): Promise<string> {
  const address = await getCollaborateLinkApi({ collaborateId })
  return new URL(address, appConfig.share ?? location.origin).href
}

/** Like `customerLink`, but with a short address. If the short address cannot be created, returns the long one. */
export async function shortCustomerLink(collaborateId: string): Promise<string> {
  const url = await customerLink(collaborateId)
  return await shorten(url).catch(() => '') || url
}

/** The address of the shared sound, for players on other websites. */
export const getSharedAudioUrl = (token: string) => withQuery(appConfig.pellow + OUT_AUDIO_STREAM, { token })

/** Safari allows copying only directly after a tap, not after a request for the link. In that case a dialog offers a second tap. */
export async function copyLink(link: string, duration?: number): Promise<void> {
  const isCopied = await copy(link)
  if (!isCopied && !await confirm({ text: '链接已生成', confirmText: '复制' }))
    return
  toast({ title: isCopied || await copy(link) ? '复制成功' : '复制失败', duration })
}

/** Sends a page to a WeChat chat. If WeChat is missing, the link is copied. */
export async function sendLink(page: WebPage): Promise<void> {
  if (await share({ to: 'wechat', page }) === 'missing')
    await copyLink(page.url)
}
