import { logout } from '@/api/account'
import { succeeded } from '@/api/endpoint'
import { setBadge } from '@/kit/device'
import { pageStack, relaunch } from '@/kit/pages'
import { state } from '../state'
import { logFailure } from '../utils/log'
import { clearStorage, dropSavedLogin, getToken } from '../utils/storage'

export const LOGIN_PAGE = '/pl-base/pages/login/smsLogin'
export const PASSWORD_PAGE = '/pl-base/pages/login/accLogin'
export const isLoginPage = (path: string) => [LOGIN_PAGE, PASSWORD_PAGE].includes(path)

/** Closes the chat client. Its code is fetched only after a login, so without one there is nothing to close. */
export async function dropChat(): Promise<void> {
  if (state.loginedStatus)
    await import('../chat').then(({ destroy }) => destroy()).catch(error => logFailure('dropChat', error))
}

export async function openLogin(): Promise<void> {
  const top = pageStack().at(-1)?.path
  if (top && !isLoginPage(top))
    await relaunch(LOGIN_PAGE).catch(error => logFailure('openLogin', error))
}

/** The login behind this token has ended. A token that has been replaced since then signs nobody out. */
export async function leaveSession(token: string): Promise<void> {
  if (token !== getToken())
    return
  dropSavedLogin(token)
  clearStorage()
  state.account = ''
  setBadge(0)
  dropChat()
  await openLogin()
}

/** Work that still needs the login. It is done before the user signs out on purpose; if any of it gives `false`, the user stays signed in. */
const lastDeeds = new Set<() => Promise<unknown>>()
export const beforeSignOut = (deed: () => Promise<unknown>) => void lastDeeds.add(deed)

async function signOut(changed: boolean): Promise<void> {
  const done = changed ? [] : await Promise.allSettled([...lastDeeds].map(deed => deed()))
  if (done.some(deed => 'value' in deed && deed.value === false))
    return
  const token = getToken()
  if ((token && succeeded(await logout())) || changed)
    await leaveSession(token)
}

let leaving: Promise<void> | undefined

/**
 * The way out for every page. When the server refuses, the user stays signed in, unless
 * the account itself has just `changed`: then the old login is worth nothing.
 */
export function endSession(changed = false): Promise<void> {
  return leaving ??= signOut(changed).finally(() => leaving = undefined)
}
