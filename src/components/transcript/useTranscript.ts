import type { AudioEngine } from '../sound/useAudioEngine'
import type { Sentence } from '@/api/audio'
import { computed, reactive, shallowRef } from 'vue'

/** The sentence that begins nearest to a moment; of two the later one. -1 without any. */
function findNearest(sentences: Pick<Sentence, 'beginTime'>[], time: number): number {
  const distance = (at: number) => Math.abs(sentences[at]!.beginTime - time)
  return sentences.reduce((best, _, at) => best < 0 || distance(at) <= distance(best) ? at : best, -1)
}

/** Connects a transcript with its sound. Times are in milliseconds. With `staysPaused`, a skip or the slider does not start the sound. */
export function useTranscript(audio: AudioEngine, sentences: () => Sentence[], duration: () => number, { staysPaused = false } = {}) {
  const position = computed(() => Math.min(Math.round(audio.position * 1000), duration()))
  /** The sentence to scroll to. A new object scrolls again, also to the same sentence. */
  const target = shallowRef<{ index: number }>()
  function scrollToSentence(index: number): void {
    if (index >= 0)
      target.value = { index }
  }

  const setPosition = (time: number) => audio.seek(Math.max(0, time || 0) / 1000)
  function seek(time: number): void {
    setPosition(time)
    audio.play()
  }
  const jumpTo = staysPaused ? setPosition : seek

  return reactive({
    sentences: computed(sentences),
    duration: computed(duration),
    position,
    target,
    /** The sentence being heard, -1 between two. */
    activeIndex: computed(() => sentences().findIndex(({ beginTime, endTime }) => beginTime <= position.value && position.value < endTime)),
    seek,
    skip: (seconds: number) => jumpTo((Math.trunc(position.value / 1000) + seconds) * 1000),
    /** When the user lets go of the slider, the sound moves to the sentence after the nearest one. */
    release: (time: number) => {
      const index = Math.min(findNearest(sentences(), time) + 1, sentences().length - 1)
      if (index < 0)
        return jumpTo(Math.floor(time))
      scrollToSentence(index)
      jumpTo(sentences()[index]!.beginTime)
    },
    /** Brings the sentence that begins there, or nearest to it, into view. */
    show: (time: number) => scrollToSentence(findNearest(sentences(), time)),
    /** Brings what is heard, or what lies nearest, into view. */
    locate: () => {
      const at = sentences().findIndex(({ beginTime, endTime }) => beginTime <= position.value && position.value <= endTime)
      scrollToSentence(at < 0 ? findNearest(sentences(), position.value) : at)
    },
  })
}

export type Transcript = ReturnType<typeof useTranscript>
