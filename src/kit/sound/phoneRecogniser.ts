import type { Recogniser } from './speech'
import { SpeechRecognition } from '@capgo/capacitor-speech-recognition'
import { askPermission } from '../permissions'

export const recognise: Recogniser = async ({ partial, final, end }) => {
  for (const name of ['microphone', 'dictation'] as const) {
    const permission = await askPermission(name)
    if (permission !== 'granted')
      throw new Error(permission)
  }
  let unfinished = ''
  const finish = (text: string) => {
    unfinished = ''
    final(text)
  }
  // After each pause in the speech, the phone starts again, and first repeats the text from before the pause. Android does not repeat a text whose end it has not understood.
  await SpeechRecognition.addListener('partialResults', ({ matches: [text] = [], isRestarting }) => {
    if (!text)
      return
    if (isRestarting)
      return finish(text)
    unfinished = text
    partial(text)
  })
  await SpeechRecognition.addListener('listeningState', ({ state }) => state === 'started' && unfinished && finish(unfinished))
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
