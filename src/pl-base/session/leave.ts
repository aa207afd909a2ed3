import { logout } from '@/api/account'
import { pageStack, relaunch } from '@/kit/pages'
import { state } from '../state'
import { logFailure } from '../utils/log'
import { clearStorage, getToken } from '../utils/storage'

export const LOGIN_PAGE = '/pl-base/pages/login/smsLogin'
export const PASSWORD_PAGE = '/pl-base/pages/login/accLogin'

/** The chat client is fetched with the first sign-in; nobody else has one to let go of. */
export async function dropChat(): Promise<void> {
  if (state.loginedStatus)
    await import('../chat').then(({ destroy }) => destroy()).catch(error => logFailure('dropChat', error))
}

async function openLogin(): Promise<void> {
  const top = pageStack().at(-1)?.path
  if (top && ![LOGIN_PAGE, PASSWORD_PAGE].includes(top))
    await relaunch(LOGIN_PAGE).catch(error => logFailure('openLogin', error))
}

/** A server refused this token. A token that has been replaced since then signs nobody out. */
export async function leaveSession(token: string): Promise<void> {
  if (token !== getToken())
    return
  clearStorage()
  dropChat()
  await openLogin()
}

/** The way out for every page: the account stays, so that the login form can show it. */
export async function endSession(): Promise<void> {
  await logout()
  clearStorage()
  await dropChat()
  await openLogin()
}
