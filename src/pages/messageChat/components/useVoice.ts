import type { LocalFile } from '@/kit/files'
import { computed, reactive } from 'vue'
import { vibrate } from '@/kit/device'
import { cancelRecording, record, recording, stopRecording } from '@/kit/sound/recorder'
import { logFailure } from '@/pl-base/utils/log'

const MAX_SECONDS = 60
const SHORTEST_MS = 1000
/** How far up the knob is dragged to give the recording up. */
const GIVE_UP = 25

export type Voice = ReturnType<typeof useVoice>

/** A voice message is spoken while the knob is held. */
export function useVoice(done: (sound: { file: LocalFile, ms: number }) => void) {
  const hold = reactive({ active: false, x: 0, y: 0 })
  let from = { x: 0, y: 0 }
  const givesUp = computed(() => hold.y < -GIVE_UP)

  async function start({ clientX: x, clientY: y }: PointerEvent): Promise<void> {
    if (hold.active)
      return
    from = { x, y }
    Object.assign(hold, { active: true, x: 0, y: 0 })
    vibrate('short')
    try {
      await record({ max: MAX_SECONDS, done: finish })
      // Let go of while the microphone was still opening.
      if (!hold.active)
        cancelRecording()
    }
    catch (error) {
      logFailure('record', error)
      hold.active = false
    }
  }

  function move({ clientX, clientY }: PointerEvent): void {
    if (hold.active)
      Object.assign(hold, { x: clientX - from.x, y: clientY - from.y })
  }

  function release(): void {
    if (givesUp.value)
      cancelRecording()
    else
      stopRecording()
    Object.assign(hold, { active: false, x: 0, y: 0 })
  }

  function finish(sound: { file: LocalFile, ms: number }): void {
    hold.active = false
    if (sound.ms >= SHORTEST_MS)
      done(sound)
  }

  return { hold, givesUp, left: computed(() => MAX_SECONDS - recording.seconds), start, move, release }
}
