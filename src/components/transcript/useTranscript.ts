import type { AudioEngine } from '../sound/useAudioEngine'
import type { Sentence } from '@/api/audio'
import { computed, reactive, shallowRef } from 'vue'

/** The sentence that begins nearest to a moment; of two the later one. -1 without any. */
function nearest(sentences: Pick<Sentence, 'beginTime'>[], time: number): number {
  const distance = (at: number) => Math.abs(sentences[at]!.beginTime - time)
  return sentences.reduce((best, _, at) => best < 0 || distance(at) <= distance(best) ? at : best, -1)
}

/** Connects a transcript with its sound. Times are in milliseconds. With `staysPaused`, a skip or the slider does not start the sound. */
export function useTranscript(audio: AudioEngine, sentences: () => Sentence[], duration: () => number, { staysPaused = false } = {}) {
  const position = computed(() => Math.min(Math.round(audio.position * 1000), duration()))
  /** The sentence to scroll to. A new object scrolls again, also to the same sentence. */
  const target = shallowRef<{ index: number }>()
  function bring(index: number): void {
    if (index >= 0)
      target.value = { index }
  }

  const move = (time: number) => audio.seek(Math.max(0, time || 0) / 1000)
  function seek(time: number): void {
    move(time)
    audio.play()
  }
  const pass = staysPaused ? move : seek

  return reactive({
    sentences: computed(sentences),
    duration: computed(duration),
    position,
    target,
    /** The sentence being heard, -1 between two. */
    heard: computed(() => sentences().findIndex(({ beginTime, endTime }) => beginTime <= position.value && position.value < endTime)),
    seek,
    skip: (seconds: number) => pass((Math.trunc(position.value / 1000) + seconds) * 1000),
    /** When the user lets go of the slider, the sound moves to the sentence after the nearest one. */
    release: (time: number) => {
      const index = Math.min(nearest(sentences(), time) + 1, sentences().length - 1)
      if (index < 0)
        return pass(Math.floor(time))
      bring(index)
      pass(sentences()[index]!.beginTime)
    },
    /** Brings the sentence that begins there, or nearest to it, into view. */
    show: (time: number) => bring(nearest(sentences(), time)),
    /** Brings what is heard, or what lies nearest, into view. */
    locate: () => {
      const at = sentences().findIndex(({ beginTime, endTime }) => beginTime <= position.value && position.value <= endTime)
      bring(at < 0 ? nearest(sentences(), position.value) : at)
    },
  })
}

export type Transcript = ReturnType<typeof useTranscript>
