import type { Network } from './network'
import { computed } from 'vue'
import { fetchDeviceUserConfigApi, fetchSaveDeviceUserConfigApi } from '@/api/device'
import { useLatest } from '@/components/list/useLatest'
import { toast } from '@/kit/feedback'
import { logFailure } from '@/pl-base/utils/log'

interface Config { wifiList?: Network[] }

const isSameNetwork = (a: Network, b: Network) => a.name === b.name && a.password === b.password

/** Undefined when the text can't be read. An empty list instead would overwrite the user's networks at the next change. */
function parse(text: string): Config | undefined {
  try {
    return JSON.parse(text || '{}') ?? {}
  }
  catch (error) {
    logFailure('networks of a badge', error)
  }
}

/** Each change saves the whole list, so the next change waits until this one is saved. */
let lastChange: Promise<unknown> = Promise.resolve()

/** The networks that the server keeps for a badge: the project's, and the user's own, which can be changed. */
export function useSavedNetworks(deviceNo: string, estateId: string) {
  const read = () => fetchDeviceUserConfigApi({ deviceNo, estateId })
  const { data, loading, error, load } = useLatest(read)
  const listOf = (text = '') => parse(text)?.wifiList ?? []

  async function save(edit: (list: Network[]) => Network[]): Promise<boolean> {
    const current = await read().catch(() => undefined)
    const config = current && parse(current.personalConfig)
    if (current && !config)
      toast('WIFI列表读取失败')
    if (!config)
      return false
    // If the answer to the last change was lost, the user makes it again, although the list already contains it.
    const wifiList = edit(config.wifiList ?? []).filter((own, at, list) => list.findIndex(other => isSameNetwork(other, own)) === at)
    const personalConfig = JSON.stringify({ ...config, wifiList })
    const saved = await fetchSaveDeviceUserConfigApi({ deviceNo, estateId, personalConfig }).then(() => true, () => false)
    if (saved)
      await load()
    return saved
  }

  /** Reads the user's networks again, changes them by `edit` and saves them. Returns false if the list could not be read or saved. */
  function updateNetworks(edit: (list: Network[]) => Network[]): Promise<boolean> {
    const thisChange = lastChange.then(() => save(edit))
    lastChange = thisChange
    return thisChange
  }

  return {
    data,
    personal: computed(() => listOf(data.value?.personalConfig)),
    project: computed(() => listOf(data.value?.projectConfig)),
    loading,
    /** Why the networks could not be read. */
    error,
    load,
    updateNetworks,
  }
}
