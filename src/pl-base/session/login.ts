import type { LoginInfo } from '@/api/account'
import type { Envelope } from '@/api/endpoint'
import type { AppEntry } from '@/api/saas'
import { succeeded } from '@/api/endpoint'
import { tenantAndEstateByUserId, tenantAppList } from '@/api/saas'
import { hideLoading } from '@/kit/feedback'
import { navigate, relaunch } from '@/kit/pages'
import { state } from '../state'
import { logFailure } from '../utils/log'
import { clearStorage, getAllMenu, getEstateInfoSync, getLoginInfoSync, proclearAll, setAccountSync, setDelMoreCountSync, setLoginInfoSync } from '../utils/storage'
import { checkAppUpdate } from '../utils/updateAppUtils'
import { dropChat, LOGIN_PAGE } from './leave'
import { handlerMenuAuth, hideTabBarAllRedDot, resolveHomePath, setMenu } from './menus'
import { replayPendingNotice } from './notice'
import { combineSwitchEstate } from './project'
import { checkTenantData, checkTenantRefusal, enterTenant, fetchLoginInfo } from './tenant'

export enum Outcome {
  homeOpened = 999,
  userUnknown = 1,
  tenantRefused = 2,
  refreshed = 3,
  noProject = -1,
}

export interface LoginResult { code: Envelope['code'], data?: LoginInfo, customData: { returnEnum: Outcome } }

/**
 * From a valid token to the home page: the user, their tenant, project and menus.
 * Without `refresh` it only brings what is stored up to date, and opens nothing.
 */
export async function upUserInfo(refresh = true): Promise<LoginResult | undefined> {
  try {
    const { code, data } = await fetchLoginInfo()
    const result = (returnEnum: Outcome, own = code) => ({ code: own, data, customData: { returnEnum } })
    if (!succeeded({ code }))
      return result(Outcome.userUnknown)

    setLoginInfoSync(data)
    const refusal = checkTenantRefusal(data)
    if (refusal) {
      clearStorage()
      setDelMoreCountSync(0)
      // Not awaited: at start this page can only open after the first one, which waits for us.
      navigate('/pl-base/pages/noAuth/noAuth', { type: refusal }).catch(error => logFailure('noAuth', error))
      return result(Outcome.tenantRefused)
    }

    const estateId = refresh ? await pickLoginEstate() : getEstateInfoSync().id
    if (!estateId)
      return result(Outcome.noProject, 4)

    const apps = await tenantAppList({ estateId }) ?? []
    if (!refresh) {
      if (getAllMenu().length)
        await buildMenus(apps)
      return result(Outcome.refreshed)
    }
    await buildMenus(apps)
    await openHome()
    return result(Outcome.homeOpened)
  }
  catch (error) {
    logFailure('upUserInfo', error)
  }
  finally {
    hideLoading()
  }
}

const buildMenus = async (apps: AppEntry[]) => setMenu(apps.length ? await handlerMenuAuth(apps) : [])

async function openHome(): Promise<void> {
  const notice = state.pendingNotice
  const home = resolveHomePath(notice ? 'message' : undefined)
  await connectChat()
  hideLoading()
  hideTabBarAllRedDot()
  relaunch(home).then(async () => {
    checkAppUpdate(false)
    if (notice)
      await replayPendingNotice()
  }).catch(error => logFailure('openHome', error))
}

export async function connectChat(): Promise<void> {
  try {
    await (await import('../chat')).connect()
  }
  catch (error) {
    logFailure('connectChat', error)
  }
}

/** The project chosen last if the user may still work in it, else the first that lets them in, the current tenant's first. */
async function pickLoginEstate(): Promise<string | undefined> {
  const stored = String(getEstateInfoSync().id ?? '')
  const current = String(getLoginInfoSync().tenant?.id ?? '')
  const reply = await tenantAndEstateByUserId()
  if (!succeeded(reply))
    return

  const isCurrent = ({ tenantId }: { tenantId: string }) => String(tenantId) === current
  const tenants = reply.data
    .map(({ tenantId, estateList }) => ({ tenantId, estates: estateList.filter(({ enable }) => Number(enable) === 1).map(({ estateId }) => String(estateId)) }))
    .filter(({ estates }) => estates.length)
    .sort((a, b) => Number(isCurrent(b)) - Number(isCurrent(a)))

  const enters = async (projectId: string) => succeeded(await combineSwitchEstate({ projectId }))
  const mine = tenants.find(isCurrent)?.estates ?? []
  if (mine.includes(stored) && await enters(stored))
    return stored

  for (const tenant of tenants) {
    if (!isCurrent(tenant) && !succeeded(await checkTenantData(tenant.tenantId)))
      continue
    for (const estateId of tenant.estates) {
      if (await enters(estateId))
        return estateId
    }
  }
}

/** Before a new user's data arrive, the earlier user's go. The token just received stays. */
async function makeRoom(account: string): Promise<void> {
  await dropChat()
  proclearAll()
  setAccountSync(account)
  state.account = ''
}

export async function startSession(account: string): Promise<LoginResult | undefined> {
  await makeRoom(account)
  return upUserInfo()
}

/** The same over open pages of the earlier user: they close at once, whatever comes of it, and the login page leads on. */
export async function replaceSession(account: string): Promise<void> {
  await makeRoom(account)
  await relaunch(LOGIN_PAGE)
}

/** Another tenant, and a project there when one is named; then home. */
export async function checkTenantAndUpdate(tenantId: string, estateId?: string): Promise<Envelope | false> {
  const here = getEstateInfoSync()
  const entered = await enterTenant(tenantId)
  if (!succeeded(entered))
    return entered
  if (estateId && !succeeded(await combineSwitchEstate({ projectId: estateId }))) {
    await enterTenant(here.tenantId!)
    await combineSwitchEstate({ projectId: here.id! })
    return false
  }
  await upUserInfo()
  return entered
}

export async function checkEstateAndUpdate(estateId: string): Promise<false | void> {
  if (!succeeded(await combineSwitchEstate({ projectId: estateId })))
    return false
  await upUserInfo()
}
