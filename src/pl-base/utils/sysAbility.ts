import { openSettings } from '@/kit/device'

const permissions = () => import('@/kit/permissions')

/** Whether the system lets the app show notifications. */
export const getNoticeStatus = async () => await (await permissions()).permission('notifications') === 'granted'

/** The system lets an app ask once. False: the user has answered before. */
export async function askForNotices(): Promise<boolean> {
  const { askPermission, permission } = await permissions()
  if (await permission('notifications') !== 'undecided')
    return false
  await askPermission('notifications')
  return true
}

/** Only the settings help after a refusal; a phone lists the app there once it has asked. */
export const setNotice = async () => await askForNotices() || openSettings('notifications')
