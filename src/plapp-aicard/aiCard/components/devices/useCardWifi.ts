import { ref } from 'vue'
import { toast } from '@/kit/feedback'
import { isDone, useBadge } from '@/pl-base/badge'

/** The Wi-Fi that a badge has joined, and the one that is stored in it. */
export function useCardWifi(deviceNo: string) {
  const badge = useBadge()
  /** Undefined until the badge has answered; empty if it has joined no Wi-Fi. */
  const joinedWifi = ref<string>()
  const storedWifi = ref('')
  const loading = ref(false)

  async function read(): Promise<void> {
    loading.value = true
    joinedWifi.value = undefined
    storedWifi.value = ''
    const reached = await badge.connect(deviceNo)
    if (isDone(reached)) {
      storedWifi.value = (await badge.getConfigWifi()).data.wifi?.ssid ?? ''
      const wifi = await badge.getWifiStatus()
      if (isDone(wifi))
        joinedWifi.value = wifi.data.connect === 1 ? wifi.data.ssid : ''
    }
    else if (!badge.isPageClosed()) {
      toast(reached.msg)
    }
    loading.value = false
  }

  return { joinedWifi, storedWifi, loading, read }
}
