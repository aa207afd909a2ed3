import type { Recogniser } from './speech'
import { SpeechRecognition } from '@capgo/capacitor-speech-recognition'
import { askPermission } from '../permissions'

export const recognise: Recogniser = async ({ partial, final, end }) => {
  for (const name of ['microphone', 'dictation'] as const) {
    const permission = await askPermission(name)
    if (permission !== 'granted')
      throw new Error(permission)
  }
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
