import { createQuestion } from '../question'

/** One of a few words, or nothing. */
export const { ask: choose, question, open, answer } = createQuestion<string[], string | undefined>(() => import('./MenuSheet.vue'), undefined)
