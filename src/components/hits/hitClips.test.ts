import type { Hit } from '@/api/audio'
import { expect, it } from 'vitest'
import { hitClips } from './hitClips'

it('leads to the recording, also where its file does not name it', () => {
  const [clip] = hitClips([{ audioId: '7', fileId: { url: '/7.mp3' }, hitItemList: [{ hitId: '1' } as Hit] }])
  expect(clip).toMatchObject({ audioId: '7', url: '/7.mp3' })
})
