import type { LoginInfo } from '@/api/account'
import type { Envelope } from '@/api/endpoint'
import type { AppEntry, TenantEstates } from '@/api/saas'
import { getRefusalReason, succeeded } from '@/api/endpoint'
import { tenantAndEstateByUserId, tenantAppList } from '@/api/saas'
import { hideLoading } from '@/kit/feedback'
import { waitBeforeRetry } from '@/kit/network'
import { navigate, prefetchPage, relaunch } from '@/kit/pages'
import { sleep } from '@/utils/pace'
import { getOtherMenus, getSelfMenu, handlerMenuAuth, hideTabBarAllRedDot, resolveHomePath, setMenu } from '../menus'
import { moreMenu } from '../menus/menuTable'
import { state } from '../state'
import { logFailure } from '../utils/log'
import { clearStorage, getAllMenu, getEstateInfoSync, getLoginInfoSync, getToken, proclearAll, setAccountSync, setDelMoreCountSync, setLoginInfoSync } from '../utils/storage'
import { checkAppUpdate } from '../utils/updateAppUtils'
import { closeChat, LOGIN_PAGE } from './leave'
import { readRoleAndRights } from './project'
import { untilAnswered } from './startScreen'
import { checkTenantRefusal, enabledIdsOf, fetchLoginInfo, tenantsIn } from './tenant'
import { enterWorkspace, fetchLoginHere } from './workspace'

export enum Outcome {
  homeOpened = 999,
  userUnknown = 1,
  tenantRefused = 2,
  refreshed = 3,
  noProject = -1,
}

export interface LoginResult { code: Envelope['code'], data?: LoginInfo, customData: { returnEnum: Outcome } }

/** False if the tenant refuses the user. The user is then signed out, and a page shows the reason. */
function letInOrSignOut(login: LoginInfo): boolean {
  const refusal = checkTenantRefusal(login)
  if (!refusal)
    return true
  clearStorage()
  setDelMoreCountSync(0)
  closeChat()
  // Not awaited: at the start, this page can open only after the first page, which waits for this function.
  navigate('/pl-base/pages/noAuth/noAuth', { type: refusal }).catch(error => logFailure('noAuth', error))
  return false
}

/** Stores the user's data, and calls `continueLogin` if the tenant accepts the user. Returns undefined after an error. */
async function processLogin(reply: Promise<Envelope<LoginInfo>>, continueLogin: () => Promise<Outcome>): Promise<LoginResult | undefined> {
  try {
    const { code, data } = await reply
    const result = (returnEnum: Outcome) => ({ code: returnEnum === Outcome.noProject ? 4 : code, data, customData: { returnEnum } })
    if (!succeeded({ code }))
      return result(Outcome.userUnknown)
    setLoginInfoSync(data)
    return result(letInOrSignOut(data) ? await continueLogin() : Outcome.tenantRefused)
  }
  catch (error) {
    logFailure('login', error)
  }
  finally {
    hideLoading()
  }
}

/** Opens the home page of the user to whom the token belongs. Reads the user's data first, and enters a project. */
export function openUserHome(isAwaited = () => true): Promise<LoginResult | undefined> {
  // A tenant that has accepted the user before will hardly refuse now, so both requests are sent at once.
  const tenants = getLoginInfoSync().tenant && tenantAndEstateByUserId()
  return processLogin(fetchLoginInfo(), async () => {
    const reply = await (tenants ?? tenantAndEstateByUserId())
    const withoutHome: string[] = []
    while (isAwaited()) {
      const estateId = await pickLoginEstate(reply, withoutHome)
      if (!estateId)
        break
      if (await openWorkspace(tenantAppList({ estateId }), isAwaited))
        return Outcome.homeOpened
      withoutHome.push(estateId)
    }
    return Outcome.noProject
  })
}

/** Updates the stored data of the user, and the menus, role and rights in the present project, without opening the home page. */
export function upUserInfo(): Promise<LoginResult | undefined> {
  return processLogin(fetchLoginHere(), async () => {
    const { id } = getEstateInfoSync()
    if (!id)
      return Outcome.noProject
    try {
      await Promise.all([refreshMenus(id), readRoleAndRights()])
      return Outcome.refreshed
    }
    catch (error) {
      // The project is closed, or the user may no longer enter it.
      if (getRefusalReason(error))
        return Outcome.noProject
      throw error
    }
  })
}

const updateMenus = (apps: AppEntry[] | null, arranged: { code: string }[]) => setMenu(apps?.length ? handlerMenuAuth(apps, arranged) : [])

/** Reads the menus of the project again. A user who has none yet gets them when the home page opens. */
export async function refreshMenus(estateId: string): Promise<void> {
  const token = getToken()
  const [apps, arranged] = await Promise.all([tenantAppList({ estateId }), getSelfMenu()])
  // Meanwhile the user may have changed the project, or another user may have signed in.
  if (getAllMenu().length && estateId === getEstateInfoSync().id && token === getToken())
    updateMenus(apps, arranged)
}

/** The home page waits for the chat, but not longer than this. */
const CHAT_MS = 3000

/** Opens the home page of the project that the user has just entered. False if the project offers no application, or if the user no longer waits. */
export async function openWorkspace(appList: Promise<AppEntry[]> | AppEntry[], isAwaited = () => true): Promise<boolean> {
  const chat = connectChat()
  const [apps, arranged] = await Promise.all([appList, getSelfMenu()])
  if (!isAwaited())
    return false
  updateMenus(apps, arranged)
  const home = resolveHomePath(state.pendingNotice ? 'message' : undefined)
  // If nothing is behind "more" either, the project offers only applications that this app does not have.
  if (!home || (home === moreMenu.pagePath && !getOtherMenus().length))
    return false
  // The code of the home page is fetched first, so that the user cannot cancel the jump and stay on pages of the earlier project.
  await Promise.all([Promise.race([chat, sleep(CHAT_MS)]), prefetchPage(home).catch(() => {})])
  if (!isAwaited())
    return false
  hideLoading()
  hideTabBarAllRedDot()
  await relaunch(home)
  checkAppUpdate(false)
  return true
}

/** If the chat's code could not be fetched, it is fetched again: nothing else would connect the user. */
export async function connectChat(tries = 1): Promise<void> {
  try {
    await (await import('../chat')).connect()
  }
  catch (error) {
    logFailure('connectChat', error)
    await waitBeforeRetry(tries)
    if (getToken() && !state.loginedStatus)
      await connectChat(tries + 1)
  }
}

/** Enters the user's last project if it still accepts the user. Otherwise it enters the first project that does, beginning with the current tenant. `withoutHome`: projects that have no home page for the user. */
async function pickLoginEstate(reply: Envelope<TenantEstates[]>, withoutHome: string[]): Promise<string | undefined> {
  if (!succeeded(reply))
    throw reply
  const last = String(getEstateInfoSync().id ?? '')
  const current = String(getEstateInfoSync().tenantId ?? getLoginInfoSync().tenant?.id ?? '')
  const isCurrent = ({ tenantId }: TenantEstates) => Number(String(tenantId) === current)

  for (const tenant of tenantsIn(reply).sort((a, b) => isCurrent(b) - isCurrent(a))) {
    const isLast = (id: string) => Number(isCurrent(tenant) && id === last)
    const estateIds = enabledIdsOf(tenant).filter(id => !withoutHome.includes(id)).sort((a, b) => isLast(b) - isLast(a))
    const entered = estateIds.length && await enterWorkspace({ tenantId: tenant.tenantId, estateIds })
    if (entered === null)
      throw new Error('no answer')
    if (entered)
      return entered
  }
}

/** Deletes the data of the previous user, but keeps the new token. */
async function clearPreviousUser(account: string): Promise<void> {
  await closeChat()
  proclearAll()
  setAccountSync(account)
  state.account = ''
}

export async function startSession(account: string): Promise<LoginResult | undefined> {
  await clearPreviousUser(account)
  const token = getToken()
  // A user who waits too long may sign in another way meanwhile. Then that sign-in opens the home page, and this one must not.
  const isAwaited = () => token === getToken()
  // The SMS code is used up, but the login is stored. If the server stops answering now, the app asks again, and the user needs no new code.
  return untilAnswered(() => openUserHome(isAwaited), '', isAwaited)
}

/** Like `startSession`, but pages of the previous user are still open. These close at once, and the login page then opens the new user's home page. */
export async function replaceSession(account: string): Promise<void> {
  await clearPreviousUser(account)
  await relaunch(LOGIN_PAGE)
}
