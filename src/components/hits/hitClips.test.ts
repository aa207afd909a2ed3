import type { Hit } from '@/api/audio'
import { expect, it } from 'vitest'
import { hitClips } from './hitClips'

it('links a clip to its recording, even if the file has no recording ID', () => {
  const [clip] = hitClips([{ audioId: '7', fileId: { url: '/7.mp3' }, hitItemList: [{ hitId: '1' } as Hit] }])
  expect(clip).toMatchObject({ audioId: '7', url: '/7.mp3' })
})
