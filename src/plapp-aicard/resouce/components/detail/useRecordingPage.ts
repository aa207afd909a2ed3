import type { RecordingDetail } from '@/api/audio'
import type { AssessmentHits } from '@/api/recording'
import type { AudioEngine } from '@/components/sound/useAudioEngine'
import { reactive } from 'vue'
import { getPortraitApi } from '@/api/recording'
import { useTranscript } from '@/components/transcript/useTranscript'
import { onLoad, useQuery } from '@/kit/pages'
import { logFailure } from '@/pl-base/utils/log'
import { useHits } from './useHits'
import { useRecording } from './useRecording'

export interface RecordingQuery {
  /** Several ids are joined by ",": the user can step through them. */
  id?: string
  /** A word to search for. */
  onSearchKey?: string
  /** The start position, in milliseconds. */
  startTime?: string
  /** An item of a customer assessment: the page marks the sentences that it is based on. */
  valueId?: string
  bizId?: string
  messageId?: string
}

/** Connects a recording with its sound, its transcript and its hits. `sound` returns the engine that plays the recording. */
export function useRecordingPage(sound: (detail: () => RecordingDetail | undefined) => AudioEngine) {
  const query = useQuery<RecordingQuery>()
  const ids = query.id ? query.id.split(',') : []
  const recording = useRecording(ids)
  const audio = sound(() => recording.detail)
  const transcript = useTranscript(audio, () => recording.detail?.transcriptList ?? [], () => Number(recording.detail?.duration ?? 0))
  const hits = useHits(transcript, audio)
  let assessed: AssessmentHits[] = []

  function showAssessed(): void {
    const assessedHits = assessed.findLast(({ audioId }) => audioId === recording.detail?.id)
    if (assessedHits)
      hits.open({ ...assessedHits, hitItemList: assessedHits.hitItemList ?? [] })
  }

  async function open(id: string): Promise<boolean> {
    audio.stop()
    hits.close()
    if (!await recording.open(id))
      return false
    // Two recordings may share one sound file: the player would go on from the former position.
    audio.seek(0)
    if (query.onSearchKey)
      hits.search(query.onSearchKey)
    showAssessed()
    return true
  }

  onLoad(async () => {
    const { valueId, bizId, messageId } = query
    if (!ids.length || !valueId)
      return
    try {
      assessed = await getPortraitApi({ valueId, bizId, messageId })
      showAssessed()
    }
    catch (error) {
      logFailure('assessment', error)
    }
  })

  return reactive({ ids, recording, audio, transcript, hits, open })
}
