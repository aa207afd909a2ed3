import { logout } from '@/api/account'
import { succeeded } from '@/api/endpoint'
import { setIconBadge } from '@/kit/device'
import { pageStack, relaunch } from '@/kit/pages'
import { state } from '../state'
import { logFailure } from '../utils/log'
import { clearStorage, dropSavedLogin, getToken } from '../utils/storage'

export const LOGIN_PAGE = '/pl-base/pages/login/smsLogin'
export const PASSWORD_PAGE = '/pl-base/pages/login/accLogin'
export const isLoginPage = (path: string) => [LOGIN_PAGE, PASSWORD_PAGE].includes(path)

/** Closes the chat client. Its code is fetched only after a login, so without one there is nothing to close. */
export async function closeChat(): Promise<void> {
  if (state.loginedStatus)
    await import('../chat').then(({ destroy }) => destroy()).catch(error => logFailure('closeChat', error))
}

export async function openLogin(): Promise<void> {
  const top = pageStack().at(-1)?.path
  if (top && !isLoginPage(top))
    await relaunch(LOGIN_PAGE).catch(error => logFailure('openLogin', error))
}

/** Signs the user out on this phone. If another token has replaced `token` meanwhile, nothing happens. */
export async function forgetLogin(token: string): Promise<void> {
  if (token !== getToken())
    return
  dropSavedLogin(token)
  clearStorage()
  state.account = ''
  setIconBadge(0)
  closeChat()
  await openLogin()
}

/** Tasks that still need the login. They run before the user signs out on purpose. If one of them returns `false`, the user stays signed in. */
const signOutTasks = new Set<() => Promise<unknown>>()
export const beforeSignOut = (task: () => Promise<unknown>) => void signOutTasks.add(task)

async function runSignOut(accountChanged: boolean): Promise<void> {
  const done = accountChanged ? [] : await Promise.allSettled([...signOutTasks].map(task => task()))
  if (done.some(task => 'value' in task && task.value === false))
    return
  const token = getToken()
  if ((token && succeeded(await logout())) || accountChanged)
    await forgetLogin(token)
}

let leaving: Promise<void> | undefined

/**
 * Signs the user out. All pages use this function. If the server refuses, the user stays signed in, unless the account
 * itself has just changed: then the old login is no longer valid.
 */
export function signOut({ accountChanged = false } = {}): Promise<void> {
  return leaving ??= runSignOut(accountChanged).finally(() => leaving = undefined)
}
