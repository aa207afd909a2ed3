import type { OpenPage } from './pages/page'
import { computed, shallowReactive } from 'vue'
import { isAppHidden, onAppShow } from './app'
import { appLayer } from './pages/page'
import { topPage } from './pages/stack'
import { ignoreSecondTap } from './taps'

export interface ToastOptions { title: string, icon?: 'none' | 'success' | 'error', mask?: boolean, duration?: number, position?: 'center' | 'top' | 'bottom' }
export interface LoadingOptions { title?: string, mask?: boolean }
/** A loading sign. It belongs to the page that began the work, and shows only while that page is on top. */
interface Loading extends LoadingOptions { page: OpenPage, hasDelayPassed: boolean }

const TOAST_MS = 1500
/** Work that ends within this time shows no loading sign. */
const LOADING_DELAY_MS = 300

const state = shallowReactive({
  toast: null as ToastOptions | null,
  manualLoading: null as Loading | null,
  tasks: [] as Loading[],
})

const running = computed(() => state.manualLoading ? [...state.tasks, state.manualLoading] : state.tasks)
export const shownToast = computed(() => state.toast)
export const shownLoading = computed(() => running.value.findLast(({ page, hasDelayPassed }) => page.shown && hasDelayPassed))
/** Whether a loading sign blocks taps on this page. The page's back button and the phone's back key still work. */
export const isMasked = (page: OpenPage) => running.value.some(loading => loading.page === page && loading.mask)

function createLoading(options: LoadingOptions): Loading {
  const loading: Loading = shallowReactive({ ...options, page: topPage() ?? appLayer, hasDelayPassed: Boolean(shownLoading.value) })
  setTimeout(() => loading.hasDelayPassed = true, LOADING_DELAY_MS)
  return loading
}

let timer: ReturnType<typeof setTimeout>
function hideToastLater(): void {
  clearTimeout(timer)
  timer = setTimeout(() => state.toast = null, state.toast?.duration ?? TOAST_MS)
}
onAppShow(hideToastLater)

/** A toast that comes while the phone is locked stays until the user is back and has read it. Also ends the loading sign of `showLoading`, so the caller need not call `hideLoading` before the message. */
export function toast(message: string | ToastOptions): void {
  const options = typeof message === 'string' ? { title: message } : message
  hideLoading()
  clearTimeout(timer)
  state.toast = options
  if (!isAppHidden())
    hideToastLater()
}

/** Removes the toast with this text, for a page that shows the same text itself: the toast would cover it. */
export const hideToast = (title: string) => void (state.toast?.title === title && (state.toast = null))

/** The loading sign ends with `hideLoading`, with the next toast, or when its page closes. */
export const showLoading = (options: LoadingOptions = {}) => void (state.manualLoading = createLoading(options))
export const hideLoading = () => void (state.manualLoading = null)

/** Shows a loading sign until the task has succeeded or failed. */
export async function withLoading<T>(task: Promise<T> | (() => Promise<T>), options: LoadingOptions = {}): Promise<T> {
  const loading = createLoading(options)
  state.tasks = [...state.tasks, loading]
  try {
    return await (typeof task === 'function' ? task() : task)
  }
  finally {
    // The result of the task may put a button under the user's finger: a second tap must not press it.
    if (options.mask)
      ignoreSecondTap()
    // Removed a moment later: when another task begins at once, the loading sign stays without a gap.
    setTimeout(() => state.tasks = state.tasks.filter(other => other !== loading))
  }
}
