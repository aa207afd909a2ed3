import type { ActiveRecording, Recorded } from '@/kit/sound/recorder'
import { computed, reactive } from 'vue'
import { vibrate } from '@/kit/device'
import { toast } from '@/kit/feedback'
import { BUSY } from '@/kit/sound/microphone'
import { record, recording } from '@/kit/sound/recorder'
import { logFailure } from '@/pl-base/utils/log'

const MAX_SECONDS = 60
const MIN_DURATION_MS = 1000
/** How far up the user drags the button to cancel the recording. */
const CANCEL_DISTANCE_PX = 25

export type Voice = ReturnType<typeof useVoice>

/** Records a voice message while the user holds the button. */
export function useVoice(done: (sound: Recorded) => void) {
  const drag = reactive({ active: false, x: 0, y: 0 })
  let from = { x: 0, y: 0 }
  let activeRecording: ActiveRecording | undefined
  const isCancelling = computed(() => drag.y < -CANCEL_DISTANCE_PX)

  async function start({ clientX: x, clientY: y }: PointerEvent): Promise<void> {
    if (drag.active)
      return
    from = { x, y }
    Object.assign(drag, { active: true, x: 0, y: 0 })
    vibrate('short')
    try {
      const begun = await record({ maxSeconds: MAX_SECONDS, done: finish, failed: fail })
      activeRecording = begun
      // The user has released the button before the microphone was ready.
      if (!drag.active)
        begun.cancel()
    }
    catch (error) {
      fail(error)
    }
  }

  /** "forever": the user has refused the microphone for good, and is being shown the way to the settings. */
  function fail(error: unknown): void {
    logFailure('record', error)
    drag.active = false
    const { message } = error as Error
    const reasons: Record<string, string> = { refused: '已关闭语音权限, 请开启', [BUSY]: '麦克风正在使用中，请稍后再试' }
    if (message !== 'forever')
      toast(reasons[message] ?? '录音失败，请重试')
  }

  function move({ clientX, clientY }: PointerEvent): void {
    if (drag.active)
      Object.assign(drag, { x: clientX - from.x, y: clientY - from.y })
  }

  function endRecording(end: 'stop' | 'cancel'): void {
    activeRecording?.[end]()
    activeRecording = undefined
    Object.assign(drag, { active: false, x: 0, y: 0 })
  }
  const release = () => endRecording(isCancelling.value ? 'cancel' : 'stop')
  /** A phone call or a gesture of the system has interrupted the touch: the user did not mean to send. */
  const cancel = () => endRecording('cancel')

  function finish(sound: Recorded): void {
    drag.active = false
    if (sound.ms >= MIN_DURATION_MS)
      done(sound)
  }

  return { drag, isCancelling, secondsLeft: computed(() => MAX_SECONDS - recording.seconds), start, move, release, cancel }
}
