import { createQuestion } from '../question'

interface Preview {
  urls: string[]
  start: number
  /** The entries of the menu that a long press opens. The chosen one is called with the picture's address. */
  longPress?: Record<string, (url: string) => void>
}

export const { ask, question, open, answer } = createQuestion<Preview, void>(() => import('./PreviewScreen.vue'), undefined)

/** Resolves when the pictures are closed. */
export const previewImages = (urls: string[], start = 0, longPress?: Preview['longPress']) => ask({ urls, start, longPress })
