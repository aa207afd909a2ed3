import type { Network } from './network'
import { computed } from 'vue'
import { fetchDeviceUserConfigApi, fetchSaveDeviceUserConfigApi } from '@/api/device'
import { useLatest } from '@/components/list/useLatest'
import { toast } from '@/kit/feedback'
import { logFailure } from '@/pl-base/utils/log'

interface Config { wifiList?: Network[] }

/** Nothing when the text can't be read: that is not the same as an empty list. */
function parse(text: string): Config | undefined {
  try {
    return JSON.parse(text || '{}') ?? {}
  }
  catch (error) {
    logFailure('networks of a badge', error)
  }
}

/** The networks that the server keeps for a badge: the project's, and the user's own, which can be changed. */
export function useWifiBook(deviceNo: string, estateId: string) {
  const { data, loading, error, load } = useLatest(() => fetchDeviceUserConfigApi({ deviceNo, estateId }))
  const listOf = (text = '') => parse(text)?.wifiList ?? []

  /** Saves what `edit` makes of the list as it is now. A list that can't be read is left alone; true once saved. */
  async function change(edit: (list: Network[]) => Network[]): Promise<boolean> {
    const read = await load()
    const config = read && parse(read.personalConfig)
    if (read && !config)
      toast('WIFI列表读取失败')
    if (!config)
      return false
    const personalConfig = JSON.stringify({ ...config, wifiList: edit(config.wifiList ?? []) })
    const saved = await fetchSaveDeviceUserConfigApi({ deviceNo, estateId, personalConfig }).then(() => true, () => false)
    if (saved)
      await load()
    return saved
  }

  return {
    personal: computed(() => listOf(data.value?.personalConfig)),
    project: computed(() => listOf(data.value?.projectConfig)),
    loading,
    /** Why it could not be read. */
    error,
    load,
    change,
  }
}
