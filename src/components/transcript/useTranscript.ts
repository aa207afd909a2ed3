import type { AudioEngine } from '../sound/useAudioEngine'
import type { Sentence } from '@/api/audio'
import { computed, reactive, shallowRef } from 'vue'

/** The index of the sentence that begins nearest to `time`. If two are equally near, it is the later one. -1 if there are no sentences. */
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
    /** The index of the sentence that is being played; -1 between two sentences. */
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
    /** Scrolls to the sentence that begins at `time`, or nearest to it. */
    show: (time: number) => scrollToSentence(findNearest(sentences(), time)),
    /** Scrolls to the sentence that is being played, or to the nearest one. */
    locate: () => {
      const at = sentences().findIndex(({ beginTime, endTime }) => beginTime <= position.value && position.value <= endTime)
      scrollToSentence(at < 0 ? findNearest(sentences(), position.value) : at)
    },
  })
}

export type Transcript = ReturnType<typeof useTranscript>
