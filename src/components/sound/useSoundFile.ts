import type { AudioEngine } from './useAudioEngine'
import { watch } from 'vue'
import { toast } from '@/kit/feedback'
import { useAudioEngine } from './useAudioEngine'

/** The sound of a player bar. If it is missing or cannot be loaded, a toast says so. */
export function useSoundFile(url: () => string): AudioEngine {
  const audio = useAudioEngine(url)
  if (!url())
    toast({ title: '录音文件不存在', icon: 'error' })
  watch(() => audio.failed, failed => failed && toast('音频加载异常'))
  return audio
}

let lastPlayed: AudioEngine | undefined

/** For lists of sounds: when the user starts another sound, this one stops and returns to its start. */
export function useExclusiveSound(url: () => string): AudioEngine {
  const audio = useSoundFile(url)
  watch(() => audio.playing, (playing) => {
    if (!playing || lastPlayed === audio)
      return
    lastPlayed?.stop()
    lastPlayed = audio
  })
  return audio
}
