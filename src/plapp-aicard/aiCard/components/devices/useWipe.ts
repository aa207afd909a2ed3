import { confirm } from '@/components/popup/confirm'
import { toast, withLoading } from '@/kit/feedback'
import { isDone, useBadge } from '@/pl-base/badge'
import { sleep } from '@/utils/pace'

const TIME_LIMIT = 20000

/** Deletes all data on a badge over Bluetooth, once the user has agreed. After a failure the user can try again. */
export function useWipe(explain: (refused: boolean) => void) {
  const badge = useBadge()

  /** Returns the reason of a failure, or an empty text. */
  async function reset(deviceNo: string): Promise<string> {
    const reached = await Promise.race([
      badge.connect(deviceNo, 'ftr').then(result => ({ ...result, msg: '蓝牙连接失败' })),
      sleep(TIME_LIMIT).then(() => ({ code: -1, msg: '连接超时' })),
    ])
    const result = isDone(reached) ? await badge.reFactory() : reached
    await badge.closeBLE()
    return isDone(result) ? '' : result.msg
  }

  return async function wipe(deviceNo: string): Promise<void> {
    let agreed = await confirm({
      title: '清除所有数据',
      text: '此操作会清除您设备中的所有数据，包括未上传的录音文件，配置文件，系统数据以及用户数据!',
      confirmText: '清除所有数据',
      confirmKind: 'danger',
    })
    while (agreed) {
      const { available, refused } = await badge.getBluetoothAdapterState()
      if (!available)
        return explain(refused)
      const problem = await withLoading(() => reset(deviceNo), { mask: true })
      if (badge.isPageClosed())
        return
      if (!problem)
        return toast('重置成功')
      agreed = await confirm({ title: '清除所有数据失败', text: problem, confirmText: '重试', confirmKind: 'danger' })
    }
  }
}
