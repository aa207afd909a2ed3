import type { ActiveRecording, Recorded } from '@/kit/sound/recorder'
import { computed, reactive, ref, shallowRef, watch } from 'vue'
import { keepScreenOn } from '@/kit/device'
import { toast } from '@/kit/feedback'
import { onHide } from '@/kit/pages'
import { record, recording } from '@/kit/sound/recorder'
import { ignoreSecondTap } from '@/kit/taps'
import { logFailure } from '@/pl-base/utils/log'

const MAX_SECONDS = 300
const MIN_DURATION_MS = 1000

/** The user reads a text aloud, listens to the recording, and submits it or tries again. */
export function useReadingRecorder() {
  const open = ref(false)
  /** True from the tap until the recording runs; the user may first have to allow the microphone. */
  let starting = false
  const running = shallowRef<ActiveRecording>()
  const finishedRecording = shallowRef<Recorded>()
  /** The recording is being sent to the server. */
  const sending = ref(false)
  /** The button changes between "start" and "stop": the second tap of a double tap must not press it again. */
  watch(running, ignoreSecondTap)
  // If the phone locked itself while the user reads or listens, the page would be hidden, and the recording lost.
  watch(() => Boolean(running.value || finishedRecording.value), (now, _, onCleanup) => now && onCleanup(keepScreenOn()))

  function done(recorded: Recorded) {
    running.value = undefined
    if (recorded.ms >= MIN_DURATION_MS)
      return finishedRecording.value = recorded
    recorded.file.remove()
    toast({ title: '录音时长过短', icon: 'error' })
  }

  function fail(reason: unknown) {
    running.value = undefined
    logFailure('reading', reason)
    if (open.value)
      toast('开始录音失败')
  }

  async function press() {
    if (running.value)
      return running.value.stop()
    if (starting)
      return
    starting = true
    try {
      const begun = await record({ maxSeconds: MAX_SECONDS, done, failed: fail })
      if (open.value)
        running.value = begun
      else
        begun.cancel()
    }
    catch (error) {
      fail(error)
    }
    starting = false
  }

  function discard() {
    finishedRecording.value?.file.remove()
    finishedRecording.value = undefined
  }

  function close() {
    open.value = false
    running.value?.cancel()
    running.value = undefined
    discard()
  }
  onHide(() => sending.value || close())

  const seconds = computed(() => recording.seconds)
  return reactive({ open, finishedRecording, sending, running: computed(() => Boolean(running.value)), seconds, press, discard, close })
}
