import type { Menu } from '@/pl-base/session/menuTable'
import { state } from '@/pl-base/state'
import { redirectTab, vibrateShort } from '@/pl-base/utils/tools'
import { checkAppUpdate } from '@/pl-base/utils/updateAppUtils'

/** The finger feels its tap at once; what can wait follows the page. */
export async function openTab({ pagePath }: Menu): Promise<void> {
  state.locationBackPage = {}
  vibrateShort()
  await redirectTab(pagePath)
  checkAppUpdate(false)
}
