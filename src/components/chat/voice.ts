import { ref } from 'vue'
import { toast } from '@/kit/feedback'
import { sharedPlayer } from '@/kit/sound/player'

/** The ID of the voice message that is playing. All messages share one player: starting one stops the other. */
export const playingVoice = ref('')

const onEnded = () => void (playingVoice.value = '')

sharedPlayer.on('ended', onEnded)
sharedPlayer.on('stop', onEnded)
// The player also pauses when a recording or a phone call begins.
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

/** Also empties the player. Otherwise a headset or a car could still play the message after its chat has closed. */
export const stopVoice = () => sharedPlayer.release()
