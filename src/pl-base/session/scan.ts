import { scanQr } from '@/kit/device'
import { toast } from '@/kit/feedback'
import { logFailure } from '../utils/log'
import { actionImButton } from './notice'

export async function handleQRCodeNavigate(): Promise<void> {
  let text
  try {
    text = await scanQr()
  }
  catch (error) {
    const { message } = error as Error
    // Who keeps the camera shut has been told what it is for.
    return ['refused', 'forever'].includes(message) ? undefined : toast(message || '扫码失败')
  }
  if (!text)
    return toast('二维码没有数据')
  try {
    const { url, estateId, tenantId, params } = JSON.parse(text)
    await actionImButton({ url: String(url ?? ''), estateId, tenantId, p: { _qrcode: 1, ...params } }, false)
  }
  catch (error) {
    logFailure('handleQRCodeNavigate', error)
  }
}
