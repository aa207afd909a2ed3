import { logout } from '@/api/account'
import { succeeded } from '@/api/endpoint'
import { pageStack, relaunch } from '@/kit/pages'
import { state } from '../state'
import { logFailure } from '../utils/log'
import { clearStorage, dropSavedLogin, getToken } from '../utils/storage'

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

/** The login behind this token has ended. A token that has been replaced since then signs nobody out. */
export async function leaveSession(token: string): Promise<void> {
  if (token !== getToken())
    return
  dropSavedLogin(token)
  clearStorage()
  dropChat()
  await openLogin()
}

/**
 * The way out for every page. When the server refuses, the user stays signed in, unless
 * the account itself has just `changed`: then the old login is worth nothing.
 */
export async function endSession(changed = false): Promise<void> {
  const token = getToken()
  if ((token && succeeded(await logout())) || changed)
    await leaveSession(token)
}
