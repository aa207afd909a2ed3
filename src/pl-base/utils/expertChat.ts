import { getShareUrlApi } from '@/api/analyticsMethod'
import { openUrl } from '@/kit/device'
import { toast, withLoading } from '@/kit/feedback'
import { whileHere } from '@/kit/pages'
import { ignoreSecondTap } from '@/kit/taps'
import { logFailure } from './log'

/** Opens the service chat of this app's maker, where an expert explains the user's figures. */
export async function openExpertChat(): Promise<void> {
  ignoreSecondTap()
  try {
    const url = await whileHere(withLoading(getShareUrlApi))
    if (url !== undefined && !await openUrl(url))
      toast({ title: '当前设备未安装微信', mask: true })
  }
  catch (error) {
    logFailure('expertChat', error)
  }
}
