import type { LoadingOptions, ToastOptions } from '@/kit/feedback'
import { hideLoading as hide, showLoading as show, toast } from '@/kit/feedback'
import { isRecord } from '@/utils/types'

/** Texts, numbers and toast records alike; whatever else comes is no reason to fail. */
export function showToast(message: string | number | Partial<ToastOptions> = {}) {
  return toast(isRecord(message) ? { title: '', ...message } : String(message))
}

export const showLoading = (options?: LoadingOptions) => show(options)
export const hideLoading = () => hide()
