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
    // A user who has refused the camera already knows why the app needs it, and sees no other message.
    return ['refused', 'forever'].includes((error as Error).message) ? undefined : toast('扫码失败')
  }
  if (!text)
    return toast('二维码没有数据')
  try {
    const { url, estateId, tenantId, params } = JSON.parse(text)
    await actionImButton({ url: String(url ?? ''), estateId, tenantId, p: { _qrcode: 1, ...params } }, false)
  }
  catch (error) {
    logFailure('handleQRCodeNavigate', error)
    toast('扫码失败')
  }
}
