import { onScopeDispose, reactive, watch } from 'vue'
import { useDictation } from '@/components/sound/useDictation'
import { keepScreenOn } from '@/kit/device'
import { onHide } from '@/kit/pages'
import { ignoreSecondTap } from '@/kit/taps'

const MAX_SECONDS = 300

/** The user dictates a text, checks it and confirms it. Then `onConfirm` is called with the text. */
export function useSpokenText(onConfirm: (text: string) => void) {
  let ticker: ReturnType<typeof setInterval>
  const state = reactive({ open: false, running: false, seconds: 0, text: '', done: false })
  const dictation = useDictation(text => Object.assign(state, { text, done: true }))

  watch(() => dictation.listening, (listening, _, onCleanup) => {
    // The button changes between "start" and "stop".
    ignoreSecondTap()
    clearInterval(ticker)
    Object.assign(state, { running: listening, seconds: 0 })
    if (!listening)
      return
    // If the phone locked itself while the user speaks, the page would be hidden, and the text lost.
    onCleanup(keepScreenOn())
    const begun = Date.now()
    ticker = setInterval(() => {
      state.seconds = Math.floor((Date.now() - begun) / 1000)
      if (state.seconds > MAX_SECONDS)
        stop()
    }, 500)
  })

  function stop() {
    clearInterval(ticker)
    dictation.stop()
  }

  function close() {
    dictation.cancel()
    Object.assign(state, { open: false, text: '', done: false })
  }

  function confirm() {
    onConfirm(state.text.trim())
    close()
  }

  // When the user leaves the page, a running dictation ends, but a finished text stays until the user has checked it.
  onHide(() => !state.done && close())
  onScopeDispose(() => clearInterval(ticker))
  return Object.assign(state, { press: () => state.running ? stop() : dictation.start(), close, confirm })
}
