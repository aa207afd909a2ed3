import { expect, it, vi } from 'vitest'
import { OUT_AUDIO_STREAM } from '@/api/voiceShare'
import { recordingOf } from '../recordings/recordings'
import { redirectToSound } from './sharedSound'
import { clipOf, partnerLink, shares, tokenFor } from './shares'

async function placeOf(token: string) {
  const response = { writeHead: vi.fn().mockReturnThis(), end: vi.fn() }
  await redirectToSound({ method: 'GET' } as never, response as never, new URL(`http://local${OUT_AUDIO_STREAM}?token=${token}`))
  return response.writeHead.mock.lastCall
}

it('plays outsiders only the recording or passage that their token belongs to', async () => {
  const [stretch] = shares as [typeof shares[0]]
  expect(await placeOf(tokenFor(stretch))).toEqual([302, { Location: clipOf(stretch) }])
  expect(await placeOf(partnerLink.token)).toEqual([302, { Location: recordingOf(partnerLink.id)!.url }])
  expect([await placeOf(''), await placeOf(stretch.id)]).toEqual([[404, {}], [404, {}]])
})
