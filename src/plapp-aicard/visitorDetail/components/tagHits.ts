import type { SpeechTag } from '@/api/visit'
import { fetchNlpSpeechHitListApi } from '@/api/visit'
import { hitsAt } from '@/components/hits/hitClips'

/** Where a talk point or, asked for by its own request, a label of the customer came up. */
export function tagHits({ matches }: SpeechTag, ask = fetchNlpSpeechHitListApi) {
  return hitsAt(matches, places => ask({ ...places, portraitValueIdList: places.speechIdList }))
}
