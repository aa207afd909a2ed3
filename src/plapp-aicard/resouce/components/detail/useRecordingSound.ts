import type { RecordingDetail } from '@/api/audio'
import { watch } from 'vue'
import { tryAgain } from '@/components/sound/tryAgain'
import { useAudioEngine } from '@/components/sound/useAudioEngine'
import { backgroundPlayer, introduce } from '@/pl-base/playback'

/** Whoever has heard this much has listened to a recording. */
const LISTENED_MS = 119000

/** Plays the page's recordings in the app's player. Calls `listened` only once, for the first one that the user has heard enough of. */
export function useRecordingSound(recording: () => RecordingDetail | undefined, listened: (id: string) => void) {
  const audio = useAudioEngine(() => recording()?.fileUrl?.url ?? '', { player: backgroundPlayer, ended: tell })
  const { play } = audio
  audio.play = () => {
    const detail = recording()
    if (!Number(detail?.duration))
      return
    introduce(detail!.audioName || '正在播放', detail)
    play()
  }

  tryAgain(audio)

  let told = false
  /** Also at its end: the sound may be a moment shorter than the recording is said to be. */
  function tell(): void {
    if (!told)
      listened(recording()!.id)
    told = true
  }

  // `sync`, because the position goes back to 0 as soon as the sound has ended.
  watch(() => audio.position * 1000, (position) => {
    const duration = Number(recording()?.duration)
    if (duration && position >= Math.min(LISTENED_MS, duration - 1))
      tell()
  }, { flush: 'sync' })
  return audio
}
