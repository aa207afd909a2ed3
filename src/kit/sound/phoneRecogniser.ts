import type { Recogniser } from './speech'
import { SpeechRecognition } from '@capgo/capacitor-speech-recognition'

export const recognise: Recogniser = async ({ partial, final, end }) => {
  const { speechRecognition } = await SpeechRecognition.requestPermissions()
  if (speechRecognition !== 'granted')
    throw new Error('refused')
  // With each pause it begins anew, and then says what the stretch before was.
  await SpeechRecognition.addListener('partialResults', ({ matches = [], isRestarting }) => matches[0] && (isRestarting ? final : partial)(matches[0]))
  await SpeechRecognition.addListener('readyForNextSession', () => {
    SpeechRecognition.removeAllListeners()
    end()
  })
  await SpeechRecognition.setPTTState({ held: true })
  await SpeechRecognition.start({ language: 'zh-CN', partialResults: true, continuousPTT: true })
  return {
    stop: async () => {
      await SpeechRecognition.setPTTState({ held: false })
      await SpeechRecognition.stop()
    },
  }
}
