import { createQuestion } from '../question'

interface Preview {
  urls: string[]
  start: number
  /** What a long press offers, and does with the picture on show. */
  longPress?: Record<string, (url: string) => void>
}

export const { ask, question, open, answer } = createQuestion<Preview, void>(() => import('./PreviewScreen.vue'), undefined)

/** Resolves when the pictures are closed. */
export const previewImages = (urls: string[], start = 0, longPress?: Preview['longPress']) => ask({ urls, start, longPress })
