import type { Menu } from '@/pl-base/menus/menuTable'
import { state } from '@/pl-base/state'
import { redirectTab, vibrateShort } from '@/pl-base/utils/tools'
import { checkAppUpdate } from '@/pl-base/utils/updateAppUtils'

/** The phone vibrates at once; the check for a new version waits until the page is open. */
export async function openTab({ pagePath }: Menu): Promise<void> {
  state.locationBackPage = {}
  vibrateShort()
  await redirectTab(pagePath)
  checkAppUpdate(false)
}
