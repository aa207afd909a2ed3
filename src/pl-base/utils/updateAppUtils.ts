import type { Envelope } from '@/api/endpoint'
import type { Update } from '@/api/upgrade'
import { getUpdate } from '@/api/upgrade'
import { system } from '@/kit/device'
import { navigate } from '@/kit/pages'
import { manifest } from '../manifest'
import { logFailure } from './log'

export const getUpdateAppData = () => getUpdate({ version: manifest.versionName, platform: system.platform })

/** Opens the update prompt when a newer version is published. Never rejects. */
export async function checkAppUpdate(): Promise<Partial<Envelope<Update | null>>> {
  try {
    const found = await getUpdateAppData()
    if (Number(found.code) > 0 && found.data && !found.data.is_silently)
      await navigate('/pl-base/pages/upgrade/index', found.data)
    return found
  }
  catch (error) {
    logFailure('checkAppUpdate', error)
    return { code: -1 }
  }
}
