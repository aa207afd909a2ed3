import type { Result } from '@/pl-base/badge'
import { reactive, ref } from 'vue'
import { toast, withLoading } from '@/kit/feedback'
import { isDone, useBadge } from '@/pl-base/badge'

interface Status {
  connected: boolean
  /** The badge has joined a Wi-Fi. */
  online: boolean
  /** Battery in percent. */
  power?: number
  version: string
  /** When the badge records by itself; 4: while it is being charged. */
  recordMode?: number
}

/** The status of a badge, read over Bluetooth. Battery, version and record mode keep their last value if the badge does not answer. */
export function useCardStatus(deviceNo: string) {
  const badge = useBadge()
  const status = reactive<Status>({ connected: false, online: false, version: '' })
  const loading = ref(false)
  const error = ref(false)

  async function read(): Promise<boolean> {
    const reached = await badge.connect(deviceNo)
    if (!isDone(reached)) {
      if (!badge.isPageClosed())
        toast({ title: reached.msg, duration: 3000 })
      return false
    }
    status.connected = true
    const ifDone = <T>(result: Result<T>, keep: (data: T) => void) => isDone(result) && keep(result.data)
    ifDone(await badge.getDevicePower(), power => status.power = power)
    ifDone(await badge.getDeviceVersion(), version => status.version = version)
    ifDone(await badge.getAutoRecordStatus(), mode => status.recordMode = mode)
    const wifi = await badge.getWifiStatus()
    ifDone(wifi, ({ connect }) => status.online = connect === 1)
    return isDone(wifi)
  }

  async function refresh(): Promise<void> {
    if (loading.value)
      return
    status.connected = status.online = false
    loading.value = true
    error.value = !await withLoading(read, { title: '获取工牌状态中' })
    loading.value = false
  }

  return { status, loading, error, refresh }
}
