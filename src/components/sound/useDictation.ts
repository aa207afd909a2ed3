import { onScopeDispose, reactive } from 'vue'
import { toast } from '@/kit/feedback'
import { platform } from '@/kit/native'
import { recording } from '@/kit/sound/recorder'
import { listen, simulateSpeech, stopListening } from '@/kit/sound/speech'

/** Android's recogniser needs this long to understand the last words. */
const ANDROID_MS = 2000

if ((import.meta.env.VITE_SONVERA_ENV || 'local') === 'local')
  simulateSpeech(['最近一周来访的客户有哪些', '这位客户关心学区和地铁', '帮我写一段户型介绍'])

/** Converts speech to text. `onResult` is called with everything that the user has said between `start` and `stop`. */
export function useDictation(onResult: (text: string) => void) {
  /** The words that the recogniser will not change any more. The words after them may still change. */
  let finalText = ''
  let isWanted = false
  /** Phones need up to two seconds for the last words. During this time they don't hear the user. */
  let isStopping = false
  let timer: ReturnType<typeof setTimeout>
  const state = reactive({ listening: false, text: '' })

  function end() {
    const { text } = state
    const taken = isWanted
    // If the recogniser has stopped by itself, this timer must not cut off the next dictation.
    clearTimeout(timer)
    finalText = ''
    isWanted = isStopping = false
    Object.assign(state, { listening: false, text: '' })
    if (taken && text)
      onResult(text)
    else if (taken)
      toast('未识别到内容，请重试')
  }

  async function start() {
    // On Android, a dictation still listens for a while after `stop`. If the user speaks again meanwhile, it goes on.
    clearTimeout(timer)
    if (isStopping || recording.running)
      return void toast('麦克风正在使用中，请稍后再试')
    if (state.listening)
      return
    isWanted = state.listening = true
    await listen({
      partial: text => state.text = finalText + text,
      final: text => state.text = finalText += text,
      end,
    })
  }

  function stopNow() {
    isStopping = state.listening
    stopListening()
  }

  function stop() {
    if (platform !== 'android')
      return stopNow()
    toast({ title: '正在识别中，请稍后', duration: ANDROID_MS })
    timer = setTimeout(stopNow, ANDROID_MS)
  }

  /** Stops at once, and ignores what the user has said. */
  function cancel() {
    if (!state.listening)
      return
    clearTimeout(timer)
    isWanted = false
    stopNow()
  }

  onScopeDispose(cancel)
  return Object.assign(state, { start, stop, cancel })
}
