import type { IncomingMessage, ServerResponse } from 'node:http'
import { OUT_AUDIO_STREAM } from '@/api/voiceShare'
import { recordingOf } from '../recordings/recordings'
import { clipOf, grantOf, shares } from './shares'

/** The only sound that a token opens: the shared part of a recording, or the whole recording to which another system links. */
function soundUrlFor(token: string): string | undefined {
  const { shareId, audioId = '' } = grantOf(token) ?? {}
  if (!shareId)
    return recordingOf(audioId)?.url
  const stretch = shares.find(({ id }) => id === shareId)
  return stretch && clipOf(stretch)
}

/** Audio players need the sound itself and can't read JSON, so this redirects them to the file. */
export async function redirectToSound(
  { method }: IncomingMessage,
  response: ServerResponse,
  { pathname, searchParams }: URL,
): Promise<boolean> {
  if (method !== 'GET' || pathname !== OUT_AUDIO_STREAM)
    return false
  const url = soundUrlFor(searchParams.get('token') ?? '')
  response.writeHead(url ? 302 : 404, url ? { Location: url } : {}).end()
  return true
}
