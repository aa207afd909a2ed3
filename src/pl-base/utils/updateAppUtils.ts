import type { Envelope } from '@/api/endpoint'
import type { Update } from '@/api/upgrade'
import { succeeded } from '@/api/endpoint'
import { getUpdate } from '@/api/upgrade'
import { system } from '@/kit/device'
import { navigate, waitForJumps } from '@/kit/pages'
import { manifest } from '../manifest'
import { logFailure } from './log'

export const PROMPT_PAGE = '/pl-base/pages/upgrade/index'

/** A `code` above 0 means that a newer version is published. */
export async function getUpdateAppData(): Promise<Envelope<Update | null>> {
  const found = await getUpdate({ version: manifest.versionName, platform: system.platform })
  return succeeded(found) && found.data?.version ? { ...found, code: 1 } : found
}

/** The update that the prompt shows. It is not read from the page's address, because a link could then offer any download. `seen`: the version that the user has been offered. */
export const offered: { update?: Update, seen?: string } = {}

/**
 * Opens the update prompt if a newer version is published. Never rejects. For the app's own regular checks, `again` is
 * false: they offer each version only once.
 */
export async function checkAppUpdate(again = true): Promise<Partial<Envelope<Update | null>>> {
  try {
    const found = await getUpdateAppData()
    const update = Number(found.code) > 0 && found.data
    await waitForJumps()
    if (update && !update.is_silently && (again || update.version !== offered.seen)) {
      offered.update = update
      await navigate(PROMPT_PAGE)
    }
    return found
  }
  catch (error) {
    logFailure('checkAppUpdate', error)
    return { code: -1 }
  }
}
