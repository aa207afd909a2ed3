import type { AudioEngine } from '../sound/useAudioEngine'
import { expect, it } from 'vitest'
import { reactive } from 'vue'
import { useTranscript } from './useTranscript'

function transcriptOf(starts: number[], options = {}) {
  const audio = reactive({
    position: 0,
    playing: false,
    seek: (seconds: number) => audio.position = seconds,
    play: () => audio.playing = true,
  }) as unknown as AudioEngine
  const sentences = starts.map((beginTime, at) => ({ beginTime, endTime: starts[at + 1] ?? 100000, role: 1, text: '' }))
  return Object.assign(useTranscript(audio, () => sentences, () => 100000, options), { audio })
}

it.each([
  [[0, 40000, 52000, 70000], 50000, 70000],
  [[0, 40000, 52000, 70000], 99000, 70000],
  [[0, 40000, 60000], 50000, 60000],
  [[], 33330.4, 33330],
])('with sentences at %j, a slider released at %d plays from %d', (starts, released, from) => {
  const transcript = transcriptOf(starts)
  transcript.release(released)
  expect(transcript.position).toBe(from)
  expect(transcript.activeIndex).toBe(starts.indexOf(from))
})

it('skips by whole seconds, and never to before the start', () => {
  const transcript = transcriptOf([0])
  transcript.seek(10900)
  transcript.skip(15)
  expect(transcript.position).toBe(25000)
  transcript.skip(-15)
  transcript.skip(-15)
  expect(transcript.position).toBe(0)
})

it('stays paused after a skip if asked to, until the user taps a sentence', () => {
  const transcript = transcriptOf([0, 40000], { staysPaused: true })
  transcript.skip(15)
  transcript.release(50000)
  expect([transcript.audio.playing, transcript.position]).toEqual([false, 40000])
  transcript.seek(0)
  expect(transcript.audio.playing).toBe(true)
})
