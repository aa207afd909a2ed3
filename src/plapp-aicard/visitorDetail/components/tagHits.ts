import type { SpeechTag } from '@/api/visit'
import { fetchNlpSpeechHitListApi } from '@/api/visit'
import { fetchHits } from '@/components/hits/hitClips'

/** Loads the passages in which a talk point came up. For a label of the customer, pass another request as `ask`. */
export function tagHits({ matches }: SpeechTag, ask = fetchNlpSpeechHitListApi) {
  return fetchHits(matches, places => ask({ ...places, portraitValueIdList: places.speechIdList }))
}
