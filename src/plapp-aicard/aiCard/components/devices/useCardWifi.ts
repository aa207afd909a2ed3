import { ref } from 'vue'
import { isDone, useBadge } from '@/pl-base/badge'

/** The network that a badge is in, and the one that it holds. */
export function useCardWifi(deviceNo: string) {
  const badge = useBadge()
  const joinedWifi = ref('')
  const storedWifi = ref('')
  const loading = ref(false)

  async function read(): Promise<void> {
    loading.value = true
    joinedWifi.value = storedWifi.value = ''
    if (isDone(await badge.connect(deviceNo))) {
      storedWifi.value = (await badge.getConfigWifi()).data.wifi?.ssid ?? ''
      const { data } = await badge.getWifiStatus()
      joinedWifi.value = data.connect === 1 ? data.ssid : ''
    }
    loading.value = false
  }

  return { joinedWifi, storedWifi, loading, read }
}
