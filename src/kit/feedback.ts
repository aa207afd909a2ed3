import { computed, shallowReactive } from 'vue'
import { beforeJump } from './pages/stack'

export interface ToastOptions { title: string, icon?: 'none' | 'success' | 'error', mask?: boolean, duration?: number, position?: 'center' | 'top' | 'bottom' }
export interface LoadingOptions { title?: string, mask?: boolean }

const TOAST_MS = 1500

const state = shallowReactive({
  toast: null as ToastOptions | null,
  bare: null as LoadingOptions | null,
  tasks: [] as LoadingOptions[],
})

export const shownToast = computed(() => state.toast)
export const shownLoading = computed(() => state.bare ?? state.tasks.at(-1) ?? null)

let timer: ReturnType<typeof setTimeout>

/** Ends a bare loading: who says how it went need not hide it first. */
export function toast(message: string | ToastOptions): void {
  const options = typeof message === 'string' ? { title: message } : message
  hideLoading()
  clearTimeout(timer)
  state.toast = options
  timer = setTimeout(() => state.toast = null, options.duration ?? TOAST_MS)
}

/** Ends with `hideLoading`, a toast, or its page. */
export const showLoading = (options: LoadingOptions = {}) => void (state.bare = options)
export const hideLoading = () => void (state.bare = null)

/** Shows that something runs until the task has ended, however it ends. */
export async function withLoading<T>(task: Promise<T> | (() => Promise<T>), options: LoadingOptions = {}): Promise<T> {
  const own = { ...options }
  state.tasks = [...state.tasks, own]
  try {
    return await (typeof task === 'function' ? task() : task)
  }
  finally {
    state.tasks = state.tasks.filter(other => other !== own)
  }
}

beforeJump(({ kind }) => kind !== 'navigate' && hideLoading())
