import { openSettings } from '@/kit/device'

/** Whether the system lets the app show notifications. */
export const getNoticeStatus = async () => await (await import('@/kit/permissions')).permission('notifications') === 'granted'
export const setNotice = () => openSettings('notifications')
