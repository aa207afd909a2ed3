import { getShareUrlApi } from '@/api/analyticsMethod'
import { openUrl } from '@/kit/device'
import { toast, withLoading } from '@/kit/feedback'
import { logFailure } from './log'

/** Opens the maker's service chat, where an expert explains the user's figures. */
export async function openExpertChat(): Promise<void> {
  try {
    if (!await openUrl(await withLoading(getShareUrlApi)))
      toast({ title: '当前设备未安装微信', mask: true })
  }
  catch (error) {
    logFailure('expertChat', error)
  }
}
