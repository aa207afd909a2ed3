import type { SpeechListener } from '@/kit/sound/speech'
import { expect, it, vi } from 'vitest'
import { effectScope } from 'vue'
import { toast } from '@/kit/feedback'
import { stopListening } from '@/kit/sound/speech'
import { useDictation } from './useDictation'

const phone = vi.hoisted(() => ({} as { platform: string, hears: SpeechListener }))
vi.mock('@/kit/native', () => ({
  get platform() {
    return phone.platform
  },
}))
vi.mock('@/kit/feedback', () => ({ toast: vi.fn() }))
vi.mock('@/kit/sound/recorder', () => ({ recording: {} }))
vi.mock('@/kit/sound/speech', () => ({
  listen: async (listener: SpeechListener) => void (phone.hears = listener),
  simulateSpeech: () => {},
  stopListening: vi.fn(() => phone.hears.end()),
}))

it('keeps what was said before a pause, and begins each dictation anew', async () => {
  phone.platform = 'ios'
  const results: string[] = []
  const dictation = effectScope().run(() => useDictation(text => results.push(text)))!
  for (const phrases of [['学区，', '地铁'], ['户型']]) {
    await dictation.start()
    for (const phrase of phrases) {
      phone.hears.partial(phrase[0]!)
      phone.hears.final(phrase)
    }
    dictation.stop()
  }
  expect(results).toEqual(['学区，地铁', '户型'])
})

it('listens on if the user of an Android phone speaks again right after letting go', async () => {
  vi.useFakeTimers()
  phone.platform = 'android'
  const results: string[] = []
  const dictation = effectScope().run(() => useDictation(text => results.push(text)))!
  await dictation.start()
  dictation.stop()
  await dictation.start()
  vi.advanceTimersByTime(5000)
  phone.hears.final('学区')
  dictation.stop()
  vi.advanceTimersByTime(5000)
  expect(results).toEqual(['学区'])
})

it('tells a user who speaks again before the last dictation has ended that nobody listens', async () => {
  phone.platform = 'ios'
  vi.mocked(stopListening).mockImplementationOnce(() => {})
  const dictation = effectScope().run(() => useDictation(() => {}))!
  await dictation.start()
  dictation.cancel()
  await dictation.start()
  expect(toast).toHaveBeenCalledWith('麦克风正在使用中，请稍后再试')
})
