import { watch } from 'vue'
import { hideToast, shownToast } from '@/kit/feedback'

const MOMENT_MS = 1500

/**
 * For a page that shows why something is missing: a toast with the same words is removed, because it would cover
 * them. Other requests of the page may fail for the same reason a moment earlier or later. Toasts after that moment
 * stay: they answer a tap.
 */
export function hideDuplicateToast(reason: () => string): void {
  const stop = watch(shownToast, () => hideToast(reason()), { immediate: true })
  setTimeout(stop, MOMENT_MS)
}
