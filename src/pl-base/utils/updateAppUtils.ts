import type { Envelope } from '@/api/endpoint'
import type { Update } from '@/api/upgrade'
import { succeeded } from '@/api/endpoint'
import { getUpdate } from '@/api/upgrade'
import { system } from '@/kit/device'
import { send } from '@/kit/network'
import { navigate, waitForJumps } from '@/kit/pages'
import { appConfig } from '../config'
import { manifest } from '../manifest'
import { isOutsider } from '../session/outsider'
import { logFailure } from './log'

export const PROMPT_PAGE = '/pl-base/pages/upgrade/index'

/** A `code` above 0 means that a newer version is published. Sent without the request core: there, a 401 from the update service would sign the user out. */
export async function getUpdateAppData(): Promise<Envelope<Update | null>> {
  const data = { version: manifest.versionName, platform: system.platform, _t: Date.now() }
  const answer = await send({ url: appConfig.pellow + getUpdate.path, method: 'GET', data })
  const reply = answer.data as Envelope<Update | null>
  if (!succeeded(reply))
    throw reply
  return { ...reply, code: reply.data?.version ? 1 : 0 }
}

/** The update that the prompt shows. It is not read from the page's address, because a link could then offer any download. `seen`: the version that the user has been offered. */
export const offered: { update?: Update, seen?: string } = {}

/**
 * Opens the update prompt if a newer version is published. Never rejects. For the app's own regular checks, `again` is
 * false: they offer each version only once. Outsiders get no prompt, because they do not have the app.
 */
export async function checkAppUpdate(again = true): Promise<Partial<Envelope<Update | null>>> {
  try {
    const reply = await getUpdateAppData()
    const update = Number(reply.code) > 0 && reply.data
    await waitForJumps()
    if (update && !update.is_silently && (again || update.version !== offered.seen) && !isOutsider()) {
      offered.update = update
      await navigate(PROMPT_PAGE)
    }
    return reply
  }
  catch (error) {
    logFailure('checkAppUpdate', error)
    return { code: -1 }
  }
}
