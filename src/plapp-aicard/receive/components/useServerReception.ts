import type { DeviceStatus, ReceptionRecord } from '@/api/virtualVisit'
import { computed, onScopeDispose, reactive, ref, shallowRef } from 'vue'
import { getRefusalReason, succeeded } from '@/api/endpoint'
import { deviceStatus, finishReceive, lastReceive, manualStartReceive, runningReceive } from '@/api/virtualVisit'
import { useLatest } from '@/components/list/useLatest'
import { toast } from '@/kit/feedback'
import { toTime } from '@/utils/date'
import { formatDuration } from '@/utils/duration'
import { deviceStatuses } from './deviceStatuses'

/** The user's reception and badge as the server sees them. The server, not the phone, starts and stops the badge. */
export function useServerReception() {
  const type = ref<DeviceStatus>()
  const current = shallowRef<Partial<ReceptionRecord>>()
  const { data: last, load: loadLast } = useLatest(lastReceive)
  let lastRequestId = 0
  /** The number of the request whose answer is shown: on a slow network the next request begins before this one is answered. */
  let shownRequestId = 0
  /** The user is told once that the requests fail, not every few seconds. */
  let isFailing = false

  const status = computed(() => type.value && deviceStatuses[type.value])

  async function loadCurrent(): Promise<void> {
    const requestId = ++lastRequestId
    let deviceType: DeviceStatus | undefined
    try {
      deviceType = (await deviceStatus()).type
      const running = deviceType === 'open_audio' ? await runningReceive() : undefined
      if (requestId < shownRequestId)
        return
      shownRequestId = requestId
      type.value = deviceType
      current.value = running?.id ? running : undefined
      isFailing = false
    }
    catch (error) {
      if (requestId < shownRequestId)
        return
      shownRequestId = requestId
      type.value = deviceType ?? 'no_support'
      if (!isFailing)
        toast(getRefusalReason(error) || '网络开小差～')
      isFailing = true
    }
  }

  const refresh = () => Promise.all([loadCurrent(), loadLast()])

  async function start(): Promise<void> {
    if (succeeded(await manualStartReceive()))
      await refresh()
  }

  /** While the app asked the user to confirm, this reception may have ended and the next one begun. */
  async function finish(id?: string): Promise<void> {
    if (!id || id !== current.value?.id || !succeeded(await finishReceive({ id })))
      return
    toast({ title: '提交成功', icon: 'success', duration: 1000 })
    await refresh()
  }

  const now = ref(Date.now())
  const clock = setInterval(() => now.value = Date.now(), 1000)
  onScopeDispose(() => clearInterval(clock))
  const liveTime = computed(() => formatDuration(current.value?.startVisitTime ? now.value - toTime(current.value.startVisitTime) : 0, 'clock'))

  return reactive({ type, status, current, last, liveTime, refresh, loadLast, start, finish })
}
