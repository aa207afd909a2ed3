import { watch } from 'vue'
import { dropToast, shownToast } from '@/kit/feedback'

const MOMENT_MS = 1500

/**
 * Why something is missing stands in its place: a toast with the same words would lie over them. What else
 * the page asked for fails for the same reason, a moment sooner or later; toasts after that answer a tap.
 */
export function useToldHere(reason: () => string): void {
  const stop = watch(shownToast, () => dropToast(reason()), { immediate: true })
  setTimeout(stop, MOMENT_MS)
}
