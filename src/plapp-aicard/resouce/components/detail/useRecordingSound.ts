import type { RecordingDetail } from '@/api/audio'
import { watch } from 'vue'
import { retryFailedAudio } from '@/components/sound/retryFailedAudio'
import { useAudioEngine } from '@/components/sound/useAudioEngine'
import { backgroundPlayer, setNowPlaying } from '@/pl-base/playback'

/** From this position on, a recording counts as listened to. */
const LISTENED_MS = 119000

/** Plays the page's recordings in the app's player. Calls `listened` only once, for the first recording that counts as listened to. */
export function useRecordingSound(recording: () => RecordingDetail | undefined, listened: (id: string) => void) {
  const audio = useAudioEngine(() => recording()?.fileUrl?.url ?? '', { player: backgroundPlayer, ended: reportListened })
  const { play } = audio
  audio.play = () => {
    const detail = recording()
    if (!Number(detail?.duration))
      return
    setNowPlaying(detail!.audioName || '正在播放', detail)
    play()
  }

  retryFailedAudio(audio)

  let isReported = false
  /** Also called when the sound ends: it may be slightly shorter than the recording's `duration`. */
  function reportListened(): void {
    if (!isReported)
      listened(recording()!.id)
    isReported = true
  }

  // `sync`, because the position goes back to 0 as soon as the sound has ended.
  watch(() => audio.position * 1000, (position) => {
    const duration = Number(recording()?.duration)
    if (duration && position >= Math.min(LISTENED_MS, duration - 1))
      reportListened()
  }, { flush: 'sync' })
  return audio
}
