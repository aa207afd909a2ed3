import { fetchSaveDeviceUserConfigApi, fetchUpdateDeviceInitStatusApi } from '@/api/device'
import { changes } from '../../core/writes'
import { badges } from '../badges'

const { deviceNo } = badges.find(({ userId, estateId }) => userId === '101' && estateId === '501')!

export default [
  changes(fetchSaveDeviceUserConfigApi, { deviceNo, estateId: '501', personalConfig: 'home' }),
  changes(fetchUpdateDeviceInitStatusApi, { deviceNo, initStatus: 7 }),
]
