import type { RecordingDetail } from '@/api/audio'
import { watch } from 'vue'
import { tryAgain } from '@/components/sound/tryAgain'
import { useAudioEngine } from '@/components/sound/useAudioEngine'
import { backgroundPlayer, playback } from '@/pl-base/playback'

/** Whoever has heard this much has listened to a recording. */
const LISTENED_MS = 119000

/** The app's player with a recording; tells once when somebody has listened. */
export function useRecordingSound(recording: () => RecordingDetail | undefined, listened: (id: string) => void) {
  const audio = useAudioEngine(() => recording()?.fileUrl?.url ?? '', { player: backgroundPlayer })
  const { play } = audio
  audio.play = () => {
    const detail = recording()
    if (!Number(detail?.duration))
      return
    playback.audioInfo = detail!
    backgroundPlayer.title = detail!.audioName || '正在播放'
    play()
  }

  tryAgain(audio)

  // At once: at its end a recording returns to its start.
  const stop = watch(() => audio.position * 1000, (position) => {
    const { id, duration } = recording() ?? {}
    if (!id || !Number(duration) || position < Math.min(LISTENED_MS, Number(duration) - 1))
      return
    stop()
    listened(id)
  }, { flush: 'sync' })
  return audio
}
