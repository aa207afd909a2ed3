import { createQuestion } from '../question'

/** Shows a menu of these words, and gives the word that the user chooses; undefined when the user closes the menu. */
export const { ask: choose, question, open, answer } = createQuestion<string[], string | undefined>(() => import('./MenuSheet.vue'), undefined)
