import type { Jump } from '@/api/assessmentMeeting'
import type { Envelope } from '@/api/endpoint'
import { POST } from '@/pl-base/http/core'
import { isOwnPath } from '@/pl-base/session/notice'

/** Servers name where to go, or whom to ask for it. Nothing when the way ends nowhere, or outside. */
export async function followJump(jump: Jump | null, steps = 5): Promise<{ url: string, p: object } | undefined> {
  const { action = 'open', target: { url = '', p = {} } = {} } = jump ?? {}
  if (!isOwnPath(url) || !steps)
    return
  if (action === 'open')
    return { url, p }
  if (action !== 'request')
    return
  const { data } = await POST({ url, params: p }) as Envelope<Jump | null>
  return data?.target ? followJump({ action: data.action, target: { url, p, ...data.target } }, steps - 1) : undefined
}
