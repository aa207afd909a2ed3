import { computed, ref, shallowRef } from 'vue'
import { defineOverlay } from './overlays'
import { beforeJump, whileHere } from './pages'

/**
 * A screen over all pages that waits for an answer: it shows `question` while
 * `open`, and calls `answer`. Closing it, a newer question and leaving the page answer `none`.
 */
export function createQuestion<Question, Answer>(load: Parameters<typeof defineOverlay>[0], none: Answer) {
  const mountScreen = defineOverlay(load)
  /** Stays after the answer, while the screen fades out. */
  const question = shallowRef<Question>()
  const isOpen = ref(false)
  const open = computed({ get: () => isOpen.value, set: now => now || answer(none) })
  let settle: (given: Answer) => void = () => {}

  function answer(given: Answer): void {
    isOpen.value = false
    settle(given)
  }
  beforeJump(() => answer(none))

  async function ask(asked: Question): Promise<Answer> {
    if (!await whileHere(mountScreen().then(() => true)))
      return none
    answer(none)
    question.value = asked
    isOpen.value = true
    return new Promise(resolve => settle = resolve)
  }
  return { question, open, answer, ask }
}
