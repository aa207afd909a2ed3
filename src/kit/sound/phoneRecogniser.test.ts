import { expect, it, vi } from 'vitest'
import { recognise } from './phoneRecogniser'

const heard = vi.hoisted<Record<string, (event: object) => void>>(() => ({}))
vi.mock('@capgo/capacitor-speech-recognition', () => ({
  SpeechRecognition: { addListener: (event: string, fn: () => void) => heard[event] = fn, setPTTState: () => {}, start: () => {} },
}))
vi.mock('../permissions', () => ({ askPermission: async () => 'granted' }))

it('keeps the text from before a pause, even if the phone does not repeat it', async () => {
  let text = ''
  let certain = ''
  await recognise({ partial: said => text = certain + said, final: said => text = certain += said, end: () => {} })
  const say = (word: string, isRestarting?: true) => heard.partialResults!({ matches: [word], isRestarting })
  const begin = () => heard.listeningState?.({ state: 'started' })
  begin()
  say('一')
  say('一二', true)
  begin()
  say('三')
  begin()
  say('四')
  expect(text).toBe('一二三四')
})
