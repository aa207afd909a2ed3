import type { LoadingOptions, ToastOptions } from '@/kit/feedback'
import type { OptionRule } from '@/utils/options'
import { hideLoading as hide, showLoading as show, toast, withLoading } from '@/kit/feedback'
import { readOptions } from '@/utils/options'
import { sleep } from '@/utils/pace'
import { isRecord } from '@/utils/types'

/** Accepts texts, numbers and toast options. Other values are shown as text instead of causing an error. */
export function showToast(message: string | number | Partial<ToastOptions> = {}) {
  return toast(isRecord(message) ? { title: '', ...message } : String(message))
}

export const showLoading = (options?: LoadingOptions) => show(options)
export const hideLoading = () => hide()

// ── A second toast and loading sign. The two loading signs do not end each other ──

interface Notice { title: string, icon: 'none' | 'success' | 'error', position: 'center' | 'top' | 'bottom' }
const noticeOptions: Record<keyof Notice, OptionRule> = {
  title: { type: 'string', default: '保存成功' },
  icon: { type: 'string', default: 'none', allowed: ['none', 'success', 'error'] },
  position: { type: 'string', default: 'center', allowed: ['center', 'top', 'bottom'] },
}

/** Resolves when the user has had time to read the toast, so that a page can close after it. */
export function showToast1(options: Partial<Notice> = {}): Promise<void> {
  toast(readOptions<Notice>(noticeOptions, options) ?? '')
  return sleep(2000)
}

interface Waiting { title: string, mask: boolean }
const waitingOptions: Record<keyof Waiting, OptionRule> = {
  title: { type: 'string', default: '加载中' },
  mask: { type: 'boolean', default: false },
}
let closeWaiting: (() => void) | undefined

/** Returns false if this loading sign is already shown. */
export function showLoading1(options: Partial<Waiting> = {}): false | void {
  if (closeWaiting)
    return false
  withLoading(new Promise<void>(resolve => closeWaiting = resolve), readOptions<Waiting>(waitingOptions, options) ?? {})
}

export function hideLoading1(): void {
  closeWaiting?.()
  closeWaiting = undefined
}
