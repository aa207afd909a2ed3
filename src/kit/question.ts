import { computed, ref, shallowRef } from 'vue'
import { defineOverlay } from './overlays'
import { beforeJump, whileHere } from './pages'

/**
 * Creates a screen above all pages that asks the user something: it shows `question` while `open`, and calls `answer`.
 * The answer is `none` if the user closes the screen or leaves the page, or if a newer question replaces this one.
 */
export function createQuestion<Question, Answer>(load: Parameters<typeof defineOverlay>[0], none: Answer) {
  const mountScreen = defineOverlay(load)
  /** Stays after the answer, while the screen fades out. */
  const question = shallowRef<Question>()
  const isOpen = ref(false)
  const open = computed({ get: () => isOpen.value, set: now => now || answer(none) })
  let settle: (choice: Answer) => void = () => {}

  function answer(choice: Answer): void {
    isOpen.value = false
    settle(choice)
  }
  beforeJump(() => answer(none))

  async function ask(newQuestion: Question): Promise<Answer> {
    if (!await whileHere(mountScreen().then(() => true)))
      return none
    answer(none)
    question.value = newQuestion
    isOpen.value = true
    return new Promise(resolve => settle = resolve)
  }
  return { question, open, answer, ask }
}
