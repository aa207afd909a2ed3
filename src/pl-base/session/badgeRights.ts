import type { HeldRight, Right } from '@/api/organization'
import { succeeded } from '@/api/endpoint'
import { permission } from '@/api/organization'
import { get, remove, set } from '@/kit/storage'
import { getEstateInfoSync, getToken } from '../utils/storage'

export const CARD_PERMISSION = '_AI_CARD_PERMISSION'

/** Reads the user's rights from the server, after each change of project and on pages that depend on them. Without an answer, the known rights stay. Returns false if none are known. */
export async function readBadgeRights(): Promise<boolean> {
  const { id } = getEstateInfoSync()
  const token = getToken()
  const reply = await permission()
  // Meanwhile the user may have changed the project, or another user may have signed in.
  if (succeeded(reply) && id === getEstateInfoSync().id && token === getToken())
    set(CARD_PERMISSION, reply.data)
  return get(CARD_PERMISSION) !== undefined
}

export const knowsBadgeRights = () => get(CARD_PERMISSION) !== undefined

/** Called when the user enters another project. */
export const clearBadgeRights = () => remove(CARD_PERMISSION)

/** These say what the company uses, not what a user may do. */
const ofCompany: Right[] = ['app:cus:pellow', 'av:dizev:1']

/** "*" grants every code but those with an "@" and those of the company. */
export const includesRight = (rights: HeldRight[], code: Right) => rights.includes(code) || (rights.includes('*') && !code.includes('@') && !ofCompany.includes(code))

/** Whether the user has this right in the current project. */
export const hasBadgeRight = (code: Right) => includesRight(get<HeldRight[]>(CARD_PERMISSION) ?? [], code)
