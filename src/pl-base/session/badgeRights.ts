import { succeeded } from '@/api/endpoint'
import { permission } from '@/api/organization'
import { get, set } from '@/kit/storage'

const CARD_PERMISSION = '_AI_CARD_PERMISSION'

/** Asked for with each project that is entered; no answer leaves no rights. */
export async function readBadgeRights(): Promise<void> {
  const reply = await permission()
  set(CARD_PERMISSION, succeeded(reply) ? reply.data : [])
}

/** What the recordings service allows, by a list of its own. "*" grants every code but those with an "@". */
export function hasBadgeRight(code: string): boolean {
  const held = get<string[]>(CARD_PERMISSION) ?? []
  return held.includes(code) || (held.includes('*') && !code.includes('@'))
}
