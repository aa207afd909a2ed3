import type { Clip } from '../sound/useClipPlayer'
import type { Hit, RecordingHits } from '@/api/audio'
import type { HitReference } from '@/api/visit'
import { speechDetail } from '@/api/audio'

/** A hit with the recording in which it can be heard. */
export interface HitClip extends Hit, Pick<Clip, 'url'> { audioId: string }

/** All hits of a server's answer in one list. Without a judgement, `checkStatus` is -1. `override` replaces fields of each hit, such as the title. */
export function hitClips(recordings: RecordingHits[], override: Partial<HitClip> = {}): HitClip[] {
  return recordings.flatMap(({ audioId, fileId, hitItemList = [] }) => {
    const recording = { url: fileId?.url ?? '', audioId: fileId?.audioId ?? audioId }
    return hitItemList.map(hit => ({ ...hit, checkStatus: hit.checkStatus ?? -1, ...recording, ...override }))
  })
}

interface HitQuery { fileIdList: string[], speechIdList: string[] }

/** Loads the passages that an answer refers to. Without any references there is no request. */
export async function fetchHits(references: HitReference[] = [], ask: (query: HitQuery) => Promise<RecordingHits[] | null> = speechDetail) {
  const withFile = references.filter(({ fileId }) => fileId)
  const query = { fileIdList: withFile.map(({ fileId }) => fileId.id), speechIdList: withFile.map(({ speechId }) => speechId) }
  return withFile.length ? ask(query) : []
}
