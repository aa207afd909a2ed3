import { toast } from '@/kit/feedback'
import { relaunch } from '@/kit/pages'
import { state } from '../state'

/** Closes all pages and opens another one. `build` gets the page that the user opened last, and returns the new address. `key`: the last page of the sister app (`cvn`), or the last other page (`ftr`). */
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
