import { toast } from '@/kit/feedback'
import { relaunch } from '@/kit/pages'
import { state } from '../state'

/** Closes all pages and opens the address that `build` returns for the page that was opened last. `cvn`: among the pages of the sister app, `ftr`: among all others. */
export function backLocationPage(key: 'cvn' | 'ftr', build: (page: Partial<NonNullable<typeof state.locationBackPage.ftr>>) => string): false | void {
  if (!key || typeof build !== 'function') {
    toast('参数错误')
    return false
  }
  const entered = state.locationBackPage[key] ?? {}
  state.locationBackPage = {}
  const path = build(entered)
  if (!path)
    return false
  relaunch(path).catch((error: Error) => toast(error.message || '页面跳转失败'))
}
