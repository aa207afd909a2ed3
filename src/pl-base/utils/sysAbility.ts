import { openSettings } from '@/kit/device'
import { permission } from '@/kit/permissions'

/** Whether the system lets the app show notifications. */
export const getNoticeStatus = async () => await permission('notifications') === 'granted'
export const setNotice = () => openSettings('notifications')
