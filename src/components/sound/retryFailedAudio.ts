import type { AudioEngine } from './useAudioEngine'
import { watch } from 'vue'
import { toast } from '@/kit/feedback'

/** Tells the user that a sound cannot be played. After the first failure, the sound is loaded again at once. After later failures, it is loaded again only when the user plays it. */
export function retryFailedAudio(audio: AudioEngine): void {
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
