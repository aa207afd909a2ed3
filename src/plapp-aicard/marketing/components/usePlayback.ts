import type { ScriptLine } from '@/api/rhetoric'
import { nextTick, reactive, ref, toRef, watch } from 'vue'
import { useAudioEngine } from '@/components/sound/useAudioEngine'
import { backgroundPlayer, setNowPlaying } from '@/pl-base/playback'
import { logFailure } from '@/pl-base/utils/log'

const NONE = -1

/** Plays the paragraphs of a script one after another, also while the screen is locked. */
export function usePlayback(name: () => string, lines: () => ScriptLine[]) {
  /** The index of the paragraph that is playing. */
  const at = ref(NONE)
  const audio = useAudioEngine(() => lines()[at.value]?.contextMp3File ?? '', { player: backgroundPlayer, ended: () => play(at.value + 1) })
  watch(() => audio.failed, failed => failed && logFailure('script sound', lines()[at.value]?.id))

  /** Plays the paragraph `from`, or the next one that has sound. */
  async function play(from: number) {
    const next = lines().findIndex((line, place) => place >= from && line.contextMp3File)
    if (next < 0)
      return close()
    if (next === at.value)
      audio.seek(0)
    at.value = next
    await nextTick()
    resume()
  }

  function resume() {
    setNowPlaying(name())
    audio.play()
  }

  function close() {
    audio.pause()
    audio.setRate(1)
    at.value = NONE
  }

  return reactive({
    at,
    audio,
    playing: toRef(audio, 'playing'),
    play,
    close,
    toggle: () => audio.playing ? audio.pause() : resume(),
    /** If the sound was paused, it continues at the new speed. */
    setRate: (rate: number) => {
      audio.setRate(rate)
      resume()
    },
  })
}
