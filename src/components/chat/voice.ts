import { ref } from 'vue'
import { toast } from '@/kit/feedback'
import { sharedPlayer } from '@/kit/sound/player'

/** The voice message that plays. All share one player: starting one ends the other. */
export const playingVoice = ref('')

const ended = () => void (playingVoice.value = '')

sharedPlayer.on('ended', ended)
sharedPlayer.on('stop', ended)
// A recording, or a call, silences it without a tap.
sharedPlayer.on('pause', ended)
sharedPlayer.on('error', (error?: { message?: string }) => {
  ended()
  toast(error?.message || '音频加载错误')
})

export function playVoice(ID: string, url: string): void {
  sharedPlayer.stop()
  sharedPlayer.src = url
  sharedPlayer.play()
  playingVoice.value = ID
}

export const stopVoice = () => sharedPlayer.stop()
