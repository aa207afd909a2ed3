import { openSettings } from '@/kit/device'
import { askPermission, checkPermission } from '@/kit/permissions'

/** Whether the system lets the app show notifications. */
export const getNoticeStatus = async () => await checkPermission('notifications') === 'granted'

/** Asks the user to allow notices. False: the user has answered before, and is not asked again. */
export async function askForNotices(): Promise<boolean> {
  if (await checkPermission('notifications') !== 'undecided')
    return false
  await askPermission('notifications')
  return true
}

/** Asks the user to allow notices. If the user has answered before, only the phone's settings can change that, so they open. */
export const setNotice = async () => await askForNotices() || openSettings('notifications')
