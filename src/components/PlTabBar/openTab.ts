import type { Menu } from '@/pl-base/session/menuTable'
import { state } from '@/pl-base/state'
import { redirectTab, vibrateShort } from '@/pl-base/utils/tools'
import { checkAppUpdate } from '@/pl-base/utils/updateAppUtils'

/** The page comes first; what can wait follows it. */
export async function openTab({ pagePath }: Menu): Promise<void> {
  state.locationBackPage = {}
  await redirectTab(pagePath)
  vibrateShort()
  checkAppUpdate(false)
}
