import type { Recogniser } from './speech'

interface Result { isFinal: boolean, 0: { transcript: string } }
interface BrowserRecognition extends EventTarget {
  lang: string
  continuous: boolean
  interimResults: boolean
  onresult: (event: { resultIndex: number, results: ArrayLike<Result> }) => void
  onerror: (event: { error: string }) => void
  onend: () => void
  start: () => void
  stop: () => void
}

export const recognise: Recogniser = async ({ partial, final, end }) => {
  const { SpeechRecognition, webkitSpeechRecognition } = window as unknown as Record<string, new () => BrowserRecognition>
  const recognition = new (SpeechRecognition ?? webkitSpeechRecognition)!()
  let shouldRestart = true
  Object.assign(recognition, { lang: 'zh-CN', continuous: true, interimResults: true })
  recognition.onresult = ({ resultIndex, results }) => {
    for (const result of Array.from(results).slice(resultIndex))
      (result.isFinal ? final : partial)(result[0].transcript)
  }
  // After a silence, the browser ends the recognition, and the app starts it again. After any other error, it stays ended.
  recognition.onerror = ({ error }) => shouldRestart &&= error === 'no-speech'
  recognition.onend = () => shouldRestart ? recognition.start() : end()
  recognition.start()
  return {
    stop: () => {
      shouldRestart = false
      recognition.stop()
    },
  }
}
