import { createSortLinkApi, OUT_AUDIO_STREAM } from '@/api/voiceShare'
import { copy } from '@/kit/device'
import { toast } from '@/kit/feedback'
import { withQuery } from '@/kit/query'
import { appConfig } from '@/pl-base/config'

/** Where shared pages open in a browser. The local environment has no other site than the app's own. */
const site = () => appConfig.share ?? `${location.origin}/#/`

/** Where one of our pages opens in a browser. */
export const shareAddress = (path: string, query: object) => site() + withQuery(path, query)

/** A short address at which one of our pages opens for people without a login. */
export async function createShareLink(path: string, query: object): Promise<string> {
  const { shortUrl } = await createSortLinkApi({ url: shareAddress(path, query), appId: 'ipellow' })
  return shortUrl
}

/** Where players of other pages find the sound that an outside token is for. */
export const outAudioStream = (token: string) => withQuery(appConfig.pellow + OUT_AUDIO_STREAM, { token })

export async function copyLink(link: string): Promise<void> {
  toast(await copy(link) ? '复制成功' : '复制失败')
}
