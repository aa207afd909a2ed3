import { ref } from 'vue'
import { toast } from '@/kit/feedback'
import { sharedPlayer } from '@/kit/sound/player'

/** The voice message that plays. All share one player: starting one ends the other. */
export const playingVoice = ref('')

const onEnded = () => void (playingVoice.value = '')

sharedPlayer.on('ended', onEnded)
sharedPlayer.on('stop', onEnded)
// A recording, or a call, silences it without a tap.
sharedPlayer.on('pause', onEnded)
sharedPlayer.on('error', (error?: { message?: string }) => {
  onEnded()
  toast(error?.message || '音频加载错误')
})

export function playVoice(ID: string, url: string): void {
  sharedPlayer.stop()
  sharedPlayer.src = url
  sharedPlayer.play()
  playingVoice.value = ID
}

export const stopVoice = () => sharedPlayer.stop()
