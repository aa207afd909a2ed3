import type { Jump } from '@/api/assessmentMeeting'
import type { Envelope } from '@/api/endpoint'
import { POST } from '@/pl-base/http/core'
import { isSameOriginPath } from '@/pl-base/links/notice'

/** The server names the page to open, or a request whose answer names the page. Returns undefined if there is no page, or if it is outside the app. */
export async function followJump(jump: Jump | null, steps = 5): Promise<{ url: string, p: object } | undefined> {
  const { action = 'open', target: { url = '', p = {} } = {} } = jump ?? {}
  if (!isSameOriginPath(url) || !steps)
    return
  if (action === 'open')
    return { url, p }
  if (action !== 'request')
    return
  const { data } = await POST({ url, params: p }) as Envelope<Jump | null>
  return data?.target ? followJump({ action: data.action, target: { url, p, ...data.target } }, steps - 1) : undefined
}
