import { pageStack } from '@/kit/pages'
import { windowTexts } from '@/kit/storage'
import { isLoginPage } from '../session/leave'
import { state } from '../state'
import { getLoginInfoSync, getToken } from '../utils/storage'

/** The page that a notice, a card's button, a link or a QR code opens, or the request that it sends. */
export interface NoticeTarget {
  /** The path of a page, or for "request" a path on our own server. */
  url: string
  tenantId?: string
  estateId?: string
  action?: 'open' | 'request'
  p?: Record<string, unknown>
  /** Opens only for the user who signed in with this number. */
  checkLocalPhone?: string
  /** The id of the push that contained this target. */
  pushId?: string
}

/** A target that waits until someone has signed in. */
export type PendingNotice = NoticeTarget

/** The target is also kept in the window, because a phone may reload the login form while the user looks for the code in another app. */
export function setPendingNotice(target: NoticeTarget | null): void {
  state.pendingNotice = target
  windowTexts.pendingNotice = JSON.stringify(target)
}

export const restorePendingNotice = () => void (state.pendingNotice = JSON.parse(windowTexts.pendingNotice ?? 'null'))

/** Whether the user is signed in and has left the login pages, so that another page can open above the present one. */
export function hasEnteredApp(): boolean {
  const top = pageStack().at(-1)
  return Boolean(getToken() && getLoginInfoSync().userinfo && top && !isLoginPage(top.path))
}
