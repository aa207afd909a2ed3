import type { SpeechTag } from '@/api/visit'
import { fetchNlpSpeechHitListApi } from '@/api/visit'
import { fetchHits } from '@/components/hits/hitClips'

/** The places in the recordings where a talk point came up. For a label of the customer, `ask` is another request. */
export function tagHits({ matches }: SpeechTag, ask = fetchNlpSpeechHitListApi) {
  return fetchHits(matches, places => ask({ ...places, portraitValueIdList: places.speechIdList }))
}
