import type { AudioEngine } from './useAudioEngine'
import { watch } from 'vue'
import { toast } from '@/kit/feedback'

/** Says that a sound cannot be played. The first time it is fetched once more by itself, then with the next play. */
export function tryAgain(audio: AudioEngine): void {
  let tried = false
  watch(() => audio.failed, (failed) => {
    if (!failed)
      return
    toast('音频加载错误')
    if (!tried)
      audio.prepare()
    tried = true
  })
}
