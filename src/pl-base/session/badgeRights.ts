import type { HeldRight, Right } from '@/api/organization'
import { succeeded } from '@/api/endpoint'
import { permission } from '@/api/organization'
import { get, remove, set } from '@/kit/storage'
import { getEstateInfoSync, getToken } from '../utils/storage'

export const CARD_PERMISSION = '_AI_CARD_PERMISSION'

/** Asks the server for the user's rights: with each project that is entered, and on pages that depend on them. Without an answer the known rights stay; false if none are known. */
export async function readBadgeRights(): Promise<boolean> {
  const { id } = getEstateInfoSync()
  const token = getToken()
  const reply = await permission()
  // By then the user may have gone on to another project, or somebody else may have signed in.
  if (succeeded(reply) && id === getEstateInfoSync().id && token === getToken())
    set(CARD_PERMISSION, reply.data)
  return get(CARD_PERMISSION) !== undefined
}

export const knowsBadgeRights = () => get(CARD_PERMISSION) !== undefined

/** Another project has been entered. */
export const clearBadgeRights = () => remove(CARD_PERMISSION)

/** "*" grants every code but those with an "@". */
export const includesRight = (rights: HeldRight[], code: Right) => rights.includes(code) || (rights.includes('*') && !code.includes('@'))

/** What the recordings service allows, by a list of its own. */
export const hasBadgeRight = (code: Right) => includesRight(get<HeldRight[]>(CARD_PERMISSION) ?? [], code)
