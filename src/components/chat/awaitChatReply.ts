import type { Envelope } from '@/api/endpoint'
import { succeeded } from '@/api/endpoint'
import { toast, withLoading } from '@/kit/feedback'
import { logFailure } from '@/pl-base/utils/log'

/** Waits for the chat server's answer. If the server refuses, a toast tells the user why, and the result is undefined. */
export async function awaitChatReply<T>(request: Promise<Envelope<T> | undefined>): Promise<Envelope<T> | undefined> {
  const reply = await withLoading(request, { mask: true }).catch(error => logFailure('chat', error))
  if (reply && succeeded(reply))
    return reply
  toast(reply?.msg || '网络开小差～')
}
